#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "platform/base/signal.h"

namespace kv {

class Disk;
class Object;
class Scene;

// What a run is given by whoever starts it. The defaults suit a test.
struct RunSettings {
    std::string dataFolder;  // empty: "data" beside the program
    std::uint64_t seed = 1;
    bool keepJournal = true;
    bool development = false;  // skips the boot screen, and opens the developer's keys
    bool watched = false;      // somebody will draw it: what is only for the eye is computed too
    // Leaves components out by the name of their class, to look at art without the game.
    std::function<bool(std::string_view)> skipComponent;
    // Where the player's record lives: a folder, or a test's own disk. With neither, it ends with the run.
    std::string userFolder;
    bool keepsRecord = true;  // if not, the run begins with what the folder holds and leaves that as it is
    Disk* disk = nullptr;
    bool wallClock = false;  // the calendar is the machine's
    // Game time that one frame may take, so that a hitch swallows neither a blow nor the opening of a window. Who
    // hurries on in longer frames raises it.
    float longestFrame = 0.1f;
};

// One run of the program, from an empty scene until it is destroyed; then every PerRun value is
// back at its first value. There is one at a time.
class Engine {
public:
    static constexpr float kFrame = 1.f / 60.f;

    explicit Engine(RunSettings runSettings = {});
    Engine(const Engine&) = delete;
    ~Engine();

    static Engine& Current();
    static const RunSettings& Settings() { return Current().settings; }

    // Adds the object of a data file ("game" for data/game.json), or one written out as text, to
    // the scene and creates what is active in it. Throws DataError.
    Object* Load(std::string_view file, Object* parent = nullptr);
    Object* LoadText(std::string_view objectAsJson, Object* parent = nullptr);
    Object* Root() const;  // everything in the scene stands below it

    // One frame that took this many real seconds.
    void Step(float seconds = kFrame);
    void StepFrames(int count);
    void StepSeconds(float realSeconds);
    // Steps until the condition holds. False if it does not within the limit.
    bool StepUntil(const std::function<bool()>& condition, float realSecondsAtMost = 30.f);

    // The player left the application, or came back.
    void SetPaused(bool paused);

    Action draw;  // called at its place in every frame, if set

private:
    void AdvanceClocks(float seconds);
    void RunFixedSteps();
    void PlayFrame();

    RunSettings settings;
    std::unique_ptr<Scene> scene;
    float unsteppedTime = 0.f;  // game time that the fixed steps have not yet covered
};

}  // namespace kv
