#pragma once

#include "platform/scene/component.h"
#include "presentation/tween.h"

namespace kv {

class AudioClip;
class AudioSource;
class SpriteRenderer;
struct Box2;

// The "now" of an attack: a glint at the enemy's head and a sound, the same moment before the blow of
// every enemy. A player who answers it at once blocks perfectly, or dodges in time.
class BlowCue : public Component {
public:
    static constexpr float kLead = 0.45f;  // seconds before contact

    // Where a glint for this place shows: there, or at the nearest edge of the field, in shares of the screen, as
    // aiming may turn the eye away from it.
    static Vector3 InSight(Vector3 place, const Box2& field);

    // scene
    SpriteRenderer* glint = nullptr;  // hidden; its object is moved, turned and scaled
    AudioSource* voice = nullptr;
    // Quick is a blow that a perfect block answers with a stun, heavy any other.
    Color quickColor, heavyColor;
    const AudioClip* quickClip = nullptr;
    const AudioClip* heavyClip = nullptr;
    Curve size, roll;  // over its life
    float life = 0.35f;
    float distance = 3.f;  // from the eye, so that it is always as large
    Vector3 offset;        // from the line of sight to the head, which it must not hide

    void Describe(auto& fields) {
        KV_FIELDS(glint, voice, quickColor, heavyColor, quickClip, heavyClip, size, roll, life, distance, offset);
    }
    void OnCreate() override;
    void OnLateFrame() override;

private:
    void Flash(bool quick);
    void Show(float progress);

    bool given = false;  // for the blow that is coming; a flurry gets only one
    TweenValue tweenGlint;
};

}  // namespace kv
