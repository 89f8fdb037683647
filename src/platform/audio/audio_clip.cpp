#include "platform/audio/audio_clip.h"

#include "platform/audio/patch.h"
#include "platform/audio/score.h"
#include "platform/scene/library.h"
#include "platform/scene/scene.h"

namespace kv {
namespace {

template <class Description>
std::shared_ptr<const Description> ReadShared(const Json& data, Reader& reader) {
    auto description = std::make_shared<Description>();
    description->Read(data, reader);
    return description;
}

}  // namespace

std::vector<const AudioClip*> AudioClip::Bank() {
    std::vector<const AudioClip*> clips;
    for (const std::string& clipName : Scene::Current().Data().Names(kSection))
        clips.push_back(Named<const AudioClip*>(clipName));
    return clips;
}

void AudioClip::Read(const Json& data, Reader& reader) {
    if (data.Find("arrangement") != nullptr)
        score = ReadShared<Score>(data, reader);
    else
        patch = ReadShared<Patch>(data, reader);
    length = score ? score->Length() : patch->Length();
}

}  // namespace kv
