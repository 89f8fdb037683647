#pragma once

#include "presentation/tween.h"

// Two ways of being dizzy. Both are scene fields of the type that uses them.
namespace kv {

// Twirls round twice with a tilt, and unwinds when it is hit.
class StunTwirl {
public:
    void Start(float stunnedTime);
    void Unwind();  // nothing unless it twirls
    void Reset();   // upright at once, for a new fight

    // scene
    Object* rotatorTransform = nullptr;
    Easing tilt;          // over the stun; 0 at both ends
    float angle = 720.f;  // below 0: the other way round
    void Describe(auto& fields) { KV_FIELDS(rotatorTransform, tilt, angle); }

private:
    void Step(float progress);

    bool stunnedModeOn = false;
    Vector3 stunnedRotFrom;
    TweenValue tweenStunnedRot{1.f, [this](float progress) { Step(progress); }};
};

// Sways on its feet while the head spins round, to a side chosen by a coin.
class StunWobble {
public:
    void Start(float stunnedTime);
    void Break();     // it stays as it stands
    void SpinHead();  // from the enemy's OnLateFrame, so that it wins over the animation

    // scene
    Object* swaying = nullptr;
    Object* headBoneTransform = nullptr;
    Easing curveStunnedRot, curveStunnedRotX;  // the swing about y and z, and about x; 0 at both ends
    Vector3 stunnedRot{20.f, 14.f, -8.f};
    float headStunnedRot = 720.f;
    Vector3 headAxis = Vector3::Right();  // which of the head's angles spins

    void Describe(auto& fields) {
        KV_FIELDS(swaying, headBoneTransform, curveStunnedRot, curveStunnedRotX, stunnedRot, headStunnedRot, headAxis);
    }

private:
    void Step(float progress);

    float side = 1.f;
    std::optional<float> headRotVal;  // waits for SpinHead
    TweenValue tweenStunnedRot{1.f, [this](float progress) { Step(progress); }};
};

}  // namespace kv
