#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>

#include "platform/base/journal.h"
#include "platform/engine.h"
#include "platform/storage/disk.h"
#include "platform/storage/preferences.h"

namespace kv {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct Storage : testing::Test {
    void TearDown() override { fs::remove_all(folder); }
    RunSettings InFolder() const { return {.userFolder = folder}; }
    static std::vector<std::string> Errors() { return Journal::Texts(Journal::Kind::ERROR); }

    const fs::path folder = fs::temp_directory_path() / ("korvantis_storage_" + std::to_string(getpid()));
    const fs::path file = folder / "preferences.sqlite";
};

TEST_F(Storage, KeepsValuesAndFilesFromRunToRun) {
    const std::string odd("a\0\xff'b", 5);
    {
        Engine engine(InFolder());
        Preferences::SetInt("gone", 1);
        Preferences::Save();
        Preferences::Delete("gone");
        Preferences::SetInt("int", INT_MIN);
        Preferences::SetFloat("float", 3.f);
        Preferences::SetText("empty", "");
        Preferences::SetText("digits", "12");
        Preferences::SetText("odd", odd);
        Disk::Current().ReplaceFile("Some.Record", "a longer text");
        Disk::Current().ReplaceFile("Some.Record", "short");
    }
    Engine engine(InFolder());
    EXPECT_FALSE(Preferences::Has("gone"));
    EXPECT_EQ(Preferences::GetInt("int"), INT_MIN);
    EXPECT_EQ(Preferences::GetFloat("float"), 3.f);
    EXPECT_EQ(Preferences::GetText("empty", "missing"), "");
    EXPECT_EQ(Preferences::GetInt("digits", -1), -1);
    EXPECT_EQ(Preferences::GetText("odd"), odd);
    EXPECT_EQ(Disk::Current().ReadFile("Some.Record"), "short");
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(Storage, APauseSavesAndAKillDropsWhatCameAfter) {
    MemoryDisk disk;
    {
        Engine engine({.disk = &disk});
        Preferences::SetInt("before", 1);
        engine.SetPaused(true);
        Preferences::SetInt("after", 1);
        Preferences::SimulateKill();
    }
    EXPECT_EQ(disk.values, (StoredValues{{"before", 1}}));
}

TEST_F(Storage, AProcessKilledWhileSavingLosesNothingSavedAndTearsNoSave) {
    for (const int savesBeforeKill : {1, 7, 60, 400, 1500}) {
        int channel[2];
        ASSERT_EQ(pipe(channel), 0);
        const pid_t child = fork();
        ASSERT_GE(child, 0);
        if (child == 0) {
            close(channel[0]);
            Engine engine(InFolder());
            for (int count = Preferences::GetInt("a") + 1;; ++count) {
                Preferences::SetInt("a", count);
                Preferences::SetText("ballast", std::string(3000 + count % 7, 'x'));
                Preferences::SetInt("z", count);
                Preferences::Save();
                if (write(channel[1], &count, sizeof count) < 0) _exit(1);
            }
        }
        close(channel[1]);
        int confirmed = 0;
        for (int heard = 1; read(channel[0], &confirmed, sizeof confirmed) > 0; ++heard) {
            if (heard == savesBeforeKill) kill(child, SIGKILL);
        }
        close(channel[0]);
        int status = 0;
        waitpid(child, &status, 0);
        ASSERT_EQ(WTERMSIG(status), SIGKILL);

        Engine engine(InFolder());
        EXPECT_GE(Preferences::GetInt("a"), confirmed);
        EXPECT_EQ(Preferences::GetInt("z"), Preferences::GetInt("a"));
        EXPECT_THAT(Errors(), IsEmpty());
    }
}

TEST_F(Storage, ADamagedFileIsPutAsideAndWhatCanBeReadOfItIsKept) {
    {
        Engine engine(InFolder());
        for (int i = 1000; i < 2000; ++i) Preferences::SetInt("key" + std::to_string(i), i);
    }
    const auto size = fs::file_size(file) / 2;
    fs::resize_file(file, size);
    {
        Engine engine(InFolder());
        EXPECT_THAT(Errors(), ElementsAre(HasSubstr("put aside")));
        EXPECT_EQ(fs::file_size(file.string() + ".damaged1"), size);
    }
    {
        Engine engine(InFolder());
        EXPECT_THAT(Errors(), IsEmpty());
        EXPECT_EQ(Preferences::GetInt("key1000"), 1000);
    }
    std::ofstream(file) << "something else entirely";
    {
        Engine engine(InFolder());
        Preferences::SetInt("fresh", 1);
    }
    Engine engine(InFolder());
    EXPECT_EQ(Disk::Current().ReadFile("preferences.sqlite.damaged2"), "something else entirely");
    EXPECT_TRUE(Preferences::Has("fresh"));
}

TEST_F(Storage, AFileThatAnotherGameHoldsIsLeftAlone) {
    const auto other = OpenUserFolder(folder);
    other->LoadValues();
    Engine engine(InFolder());
    Preferences::SetInt("coins", 5);
    Preferences::Save();
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("will not be saved")));
    EXPECT_FALSE(fs::exists(file.string() + ".damaged1"));
}

}  // namespace
}  // namespace kv
