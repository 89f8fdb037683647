// Plays the real game in a window and prints how soon it showed, what memory it took and how long its
// frames were. bench/window runs it on a virtual display. It takes the game's own options.

#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <map>
#include <sstream>

#include "core/game_state.h"
#include "game/options.h"
#include "platform/desktop/sound_device.h"
#include "platform/desktop/window.h"
#include "platform/engine.h"
#include "platform/interface/screen.h"

namespace kv {
namespace {

constexpr float kTimeInMenu = 2.f;
constexpr double kFrameMilliseconds = 1000. / 60.;

double Milliseconds(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}

// The loading of libraries counts too. The kernel rounds the start down, so this errs upward by up to 10 ms.
double MillisecondsSinceStart() {
    constexpr int kStartField = 22;
    std::ifstream status("/proc/self/stat");
    std::string field;
    for (int i = 0; i < kStartField; ++i) status >> field;
    return Milliseconds(CLOCK_BOOTTIME) - std::stod(field) * 1e3 / static_cast<double>(sysconf(_SC_CLK_TCK));
}

// What is resident, in megabytes.
struct Memory {
    double written = 0.;                     // heaps and stacks: this process's alone
    double driverCode = 0., otherCode = 0.;  // mapped files, which processes share

    static Memory Now() {
        Memory memory;
        double* files = nullptr;
        double resident = 0.;
        std::ifstream regions("/proc/self/smaps");
        for (std::string line; std::getline(regions, line);) {
            const auto has = [&line](const char* text) { return line.find(text) != std::string::npos; };
            const auto megabytes = [&line] { return std::stod(line.substr(line.find(':') + 1)) / 1024.; };
            if (line.find(':') > line.find(' ')) {
                const bool ofDriver = has("_dri.so") || has("LLVM") || has("libz3") || has("mesa");
                files = ofDriver ? &memory.driverCode : &memory.otherCode;
            } else if (line.starts_with("Rss:")) {
                resident = megabytes();
            } else if (line.starts_with("Anonymous:")) {
                memory.written += megabytes();
                *files += resident - megabytes();
            }
        }
        return memory;
    }

    void Print(const char* moment) const {
        std::printf("%-22s %8.0f %8.0f %14.0f %12.0f\n", moment, written + driverCode + otherCode, written, driverCode,
                    otherCode);
    }
};

// The frames of one stage of the game.
struct Stage {
    std::string name;
    std::vector<double> times;
    double mainThread = 0., allThreads = 0.;

    void Print() {
        std::ranges::sort(times);
        const auto count = static_cast<double>(times.size());
        const auto late = static_cast<double>(times.end() - std::ranges::upper_bound(times, kFrameMilliseconds));
        std::printf("%-12s %7zu %7.1f %7.1f %7.1f %6.1f%% %12.1f %12.1f\n", name.c_str(), times.size(),
                    times[times.size() / 2], times[times.size() * 99 / 100], times.back(), 100. * late / count,
                    mainThread / count, allThreads / count);
    }
};

class Trial {
public:
    explicit Trial(const Options& given) : options(given) {}

    void Run() {
        Screen::Resize(options.width, options.height);
        window.emplace("Korvantis");
        const Memory empty = Memory::Now();
        options.fight.ApplyToRecord();
        engine.Load("game");
        if (const auto problem = options.fight.ApplyToScene()) throw std::runtime_error(*problem);
        sound.emplace();
        engine.Step(window->AwaitFrame());
        const double start = MillisecondsSinceStart();
        const Memory first = Memory::Now();

        Play();

        std::printf("start to first frame: %.0f ms\n\n", start);
        std::printf("%-22s %8s %8s %14s %12s\n", "resident MB", "all", "written", "driver's code", "other code");
        empty.Print("window, no game");
        first.Print("first frame");
        Memory::Now().Print("after the last battle");
        std::printf("\n%-12s %7s %7s %7s %7s %7s %12s %12s\n", "ms a frame", "frames", "median", "99%", "worst", "late",
                    "main thread", "all threads");
        for (Stage& stage : stages) stage.Print();
    }

private:
    void Play() {
        while (engine.Root()->Find("BootScreen") != nullptr) Step("boot screen");
        for (const float end = Time::RealTime() + kTimeInMenu; Time::RealTime() < end;) Step("menu");
        const ScriptedPlayer player(options.skill.value_or(ScriptedPlayer::Skill::AVERAGE));
        for (int battle = 0; battle < options.battles; ++battle) {
            while (GameState::current != GameStateType::ACTIVE) Step("between");
            while (GameState::current == GameStateType::ACTIVE) Step("fight");
            while (GameState::current != GameStateType::PREPARE) Step("between");
        }
    }

    // The game is told that every frame was on time, so that every trial draws the same pictures.
    void Step(std::string_view stageName) {
        auto stage = std::ranges::find(stages, stageName, &Stage::name);
        if (stage == stages.end()) stage = stages.insert(stage, {std::string(stageName), {}});
        stage->mainThread -= Milliseconds(CLOCK_THREAD_CPUTIME_ID);
        stage->allThreads -= Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
        window->AwaitFrame();
        if (!window->IsOpen()) throw std::runtime_error("the window was closed");
        const double start = Milliseconds(CLOCK_MONOTONIC);
        engine.Step();
        sound->Update();
        stage->times.push_back(Milliseconds(CLOCK_MONOTONIC) - start);
        stage->mainThread += Milliseconds(CLOCK_THREAD_CPUTIME_ID);
        stage->allThreads += Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
    }

    const Options& options;
    Engine engine{{.seed = options.seed.value_or(1), .keepJournal = false, .watched = true}};
    std::optional<Window> window;
    std::optional<SoundDevice> sound;
    std::vector<Stage> stages;
};

}  // namespace
}  // namespace kv

int main(int argc, char** argv) {
    try {
        std::string problem;
        const auto options = kv::Options::Parse(std::vector<std::string_view>(argv + 1, argv + argc), problem);
        if (!options) throw std::runtime_error(problem);
        kv::Trial(*options).Run();
        return EXIT_SUCCESS;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "window_speed: %s\n", error.what());
        return EXIT_FAILURE;
    }
}
