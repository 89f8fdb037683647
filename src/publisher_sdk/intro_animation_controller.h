#pragma once

#include "platform/scene/component.h"

namespace kv {

class Image;
class Opacity;
class Rect;

// The publisher's intro: cards are dealt from below, the logo rises on the last one, and winks.
class IntroAnimationController : public Component {
public:
    // scene
    std::vector<Rect*> cards;
    Opacity* logo = nullptr;
    Image* studioLogo = nullptr;
    Object* eyeBlink = nullptr;
    float cardMoveDuration = 0.f, cardMoveDelay = 0.f, logoAppearenceDuration = 0.f;

    void Describe(auto& fields) {
        KV_FIELDS(cards, logo, studioLogo, eyeBlink, cardMoveDuration, cardMoveDelay, logoAppearenceDuration);
    }

private:
    void OnEnable() override { StartSequence(Play()); }
    Sequence Play();
    void Move(Rect* rect, Vector2 target, float seconds);
};

}  // namespace kv
