#pragma once

#include "bosses/enemy_boss.h"

// The two builds of a boss: a light one that can be stunned, and a heavy one that cannot.
namespace kv {

class ParticleSystem;

// Turns its object while its switch is on.
class Spinner final : public Component {
public:
    bool rotate = false;

    // scene
    Vector3 speed;  // degrees a second

    void Describe(auto& fields) { KV_FIELDS(speed); }
    void OnFrame() override;
    void OnHidden() override { rotate = false; }
};

// It has two short blows, and a perfect block of a plain one stuns it. Its guard is a held pose.
class StunnableBoss : public EnemyBossAbstract {
public:
    void Stun() override;
    void EndBlock() override;

    // scene
    ParticleSystem* stunnedFX = nullptr;
    Spinner *stunnedRot1 = nullptr, *stunnedRot2 = nullptr;

    void Describe(Fields& fields);
    void OnLoaded(Reader& reader) override;

protected:
    Sequence ArriveCoroutine() override;  // its own sound takes the place of the thud

private:
    void ShowDizziness(bool on);

    SequenceHandle dizziness;
};

// Nothing stuns it, but a hit on its guard pushes it back. It also knows a combo and a counter.
class RecoilingBoss : public EnemyBossAbstract {
public:
    void Init() override;
    void EndStun() override { stunned = false; }

    // scene
    Curve curveOnBlocked;

    void Describe(Fields& fields);
    void OnLoaded(Reader& reader) override;

protected:
    bool CanStart(Kind attackType) const override;
    void OnBlocked() override { tweenMove.Start(); }
    float LongestBlock() const override { return 3.f; }

private:
    Vector3 posFrom;
    TweenValue tweenMove;
};

}  // namespace kv
