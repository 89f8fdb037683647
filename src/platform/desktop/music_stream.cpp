#include "platform/desktop/music_stream.h"

#include <AL/al.h>

#include <condition_variable>
#include <mutex>

#include "platform/audio/performance.h"
#include "platform/audio/synthesiser.h"

namespace kv {
namespace {

constexpr std::size_t kPieces = 8;
constexpr float kPieceSeconds = 0.1f;
constexpr std::chrono::milliseconds kRest{30};

ALint Query(ALuint source, ALenum property) {
    ALint value = 0;
    alGetSourcei(source, property, &value);
    return value;
}

}  // namespace

MusicStream::MusicStream(std::shared_ptr<const Score> score, unsigned source)
    : feeder([this, score, source](const std::stop_token& stop) { Feed(stop, score, source); }) {}

void MusicStream::Feed(const std::stop_token& stop, std::shared_ptr<const Score> score, unsigned source) const {
    Performance performance(std::move(score));
    std::vector<float> piece(2 * SampleCount(kPieceSeconds));
    const auto queueNextPiece = [&](ALuint buffer) {
        performance.Render(piece);
        const std::vector<std::int16_t> samples = To16Bit(piece);
        alBufferData(buffer, AL_FORMAT_STEREO16, samples.data(), static_cast<ALsizei>(std::span(samples).size_bytes()),
                     kSampleRate);
        alSourceQueueBuffers(source, 1, &buffer);
    };

    std::array<ALuint, kPieces> buffers{};
    alGenBuffers(kPieces, buffers.data());
    for (const ALuint buffer : buffers) queueNextPiece(buffer);

    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any alarm;
    do {
        // A source that has run dry has stopped, and must not start again before it is refilled.
        const bool playing = Query(source, AL_SOURCE_STATE) == AL_PLAYING;
        for (ALint heard = Query(source, AL_BUFFERS_PROCESSED); heard > 0; --heard) {
            ALuint buffer = 0;
            alSourceUnqueueBuffers(source, 1, &buffer);
            queueNextPiece(buffer);
        }
        if (playing == paused) playing ? alSourcePause(source) : alSourcePlay(source);
    } while (!alarm.wait_for(lock, stop, kRest, [&stop] { return stop.stop_requested(); }));

    alSourceStop(source);
    alSourcei(source, AL_BUFFER, 0);
    alDeleteBuffers(kPieces, buffers.data());
}

}  // namespace kv
