#pragma once

#include <array>

#include "platform/base/per_run.h"

namespace kv {

class AudioClip;

struct AudioListener {
    static inline PerRun<float> volume{1.f};  // a factor on everything
};

// Three faders in decibels, 0 at first. A piece of music passes MUSIC, any other clip EFFECTS.
class AudioMixer {
public:
    enum class Parameter { MASTER, MUSIC, EFFECTS };
    static constexpr float kSilence = -80.f;

    static void SetDecibels(Parameter parameter, float level) {
        (*levels)[static_cast<std::size_t>(parameter)] = level;
    }
    static float Decibels(Parameter parameter) { return (*levels)[static_cast<std::size_t>(parameter)]; }
    static float GainOf(const AudioClip& clip);  // of the faders and the listener together

private:
    static inline PerRun<std::array<float, 3>> levels;
};

}  // namespace kv
