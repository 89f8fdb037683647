#pragma once

#include <array>
#include <cmath>
#include <vector>

#include "platform/base/math.h"

// What a signal passes through, sample by sample.
namespace kv {

inline constexpr int kSampleRate = 44100;
inline constexpr float kSampleTime = 1.f / kSampleRate;

inline std::size_t SampleCount(float seconds) { return static_cast<std::size_t>(seconds * kSampleRate + 0.5f); }

// Rounds peaks off into -1..1.
inline float Saturate(float x) {
    x = Clamp(x, -3.f, 3.f);
    return x * (27.f + x * x) / (27.f + 9.f * x * x);
}

// Keeps a signal that dies away in a feedback path from reaching denormal numbers, which processors are slow with.
inline constexpr float kTrickle = 1e-15f;

// A two-pole state-variable filter; it stays stable while its frequency sweeps.
class Filter {
public:
    struct Output {
        float low, band, high;
    };
    static constexpr float kFlat = 0.707f;  // the q of a filter without resonance (Butterworth)

    void Tune(float frequency, float q) {
        slope = std::tan(kPi * Clamp(frequency * kSampleTime, 1e-4f, 0.45f));
        damping = 1.f / q;
        scale = 1.f / (1.f + slope * (slope + damping));
    }

    Output Pass(float x) {
        const float band = scale * (bandState + slope * (x + kTrickle - lowState));
        const float low = lowState + slope * band;
        bandState = 2.f * band - bandState;
        lowState = 2.f * low - lowState;
        return {low, band * damping, x - damping * band - low};
    }

private:
    float slope = 0.f, damping = 1.f, scale = 1.f;
    float bandState = 0.f, lowState = 0.f;
};

// A delay that loses a little of its treble, as air does.
class DelayLine {
public:
    DelayLine() = default;
    DelayLine(float seconds, float trebleKept)
        : samples(Max<std::size_t>(SampleCount(seconds), 1)), brightness(trebleKept) {}

    float Out() const { return samples[place]; }
    void In(float x) {
        smoothed += brightness * (x + kTrickle - smoothed);
        samples[place] = smoothed;
        if (++place == samples.size()) place = 0;
    }

private:
    std::vector<float> samples;
    std::size_t place = 0;
    float brightness = 1.f, smoothed = 0.f;
};

struct Stereo {
    float left = 0.f, right = 0.f;
};

// A room: eight delays that feed each other.
class Reverb {
public:
    explicit Reverb(float secondsToSilence);

    Stereo Pass(float x);  // only what the room adds

private:
    static constexpr std::size_t kLines = 8;

    Filter rumble;
    std::array<DelayLine, 3> diffusers;  // all-pass filters, which blur a click before it enters the room
    std::array<DelayLine, kLines> lines;
    std::array<float, kLines> decays{};
};

}  // namespace kv
