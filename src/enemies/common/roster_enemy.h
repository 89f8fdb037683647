#pragma once

#include "enemies/common/damage_intake.h"
#include "enemies/common/enemy_attack.h"
#include "enemies/enemy.h"

namespace kv {

class StunTwirl;

// The shape that all ordinary enemies share. A type fills in `manner` and `intake` in its Init, which
// ends with Disable(); declares its attacks in OnLoaded; and chooses a kind of them in Attack. What it does
// beyond that it adds in an override, after this class's step. docs/enemies.md tells the rest.
class RosterEnemy : public Enemy {
public:
    void Init() override;                            // its parts too
    void Prepare(const FightSetup& setup) override;  // its parts too, and one of them gets the cores
    void Arrive() override;
    void Tease() override;
    void Disable() override;

    void Attack() override;  // of the usual three types; a type with other odds or kinds has its own
    void Strike(DamageType damageType) override { StrikeAs(damageType); }
    void StrikeItself() override;
    bool StartBlocking() override;  // raises its guard; a type that dodges has its own
    void EndBlocking() override;    // nothing for a type without a guard
    std::optional<ComingBlow> NextBlow() const override;
    virtual bool allowWeapon() const { return useWeapon(); }

    void DealDamage(const PlayerHit& hit) override { intake.Take(*this, hit); }
    void AnimatePunched() override;
    void Stun() override;
    void KnockOut() override;

protected:
    static constexpr int kNoPart = -1;

    // How it shows what happens to it. A trigger that is left out is not fired.
    struct Manner {
        int idle = 0;
        int block = 0;
        int blockEnd = 0;  // default: idle
        int punched = 0;
        int stun = 0;
        AnimatorFlag stunFlag = {};  // holds until a second before the stun ends
        bool idleAfterStun = false;  // when the flag falls; without one, when the stun ends
        int knockOut = 0;
        bool stars = false;  // circle over it when it is down
        int tease = 0;
        Cue teaseCue = {};
        Cue arrivalCue = {};
        std::optional<SoundCue> swoop = {};  // it flies in and does not land; no clip: with the common whoosh
        StunTwirl* twirl = nullptr;          // turns it round in a stun, until a hit or its fall unwinds it
    };
    Manner manner;
    DamageIntake intake;

    // Its parts, by their place in `bodyParts`.
    EnemyModule& Part(int place) const { return *bodyParts[static_cast<std::size_t>(place)]; }
    void WhenLost(int place, kv::Action action) const;
    virtual int AbsentPart() const { return kNoPart; }  // stays hidden in this fight

    // Attacking.
    DamageType Choose(AttackOdds odds = {});  // rolled, then evened out
    static bool Chance(float share) { return Random::Value() < share; }
    // The first attack of that kind that it can do now. If there is none, the first of all.
    void StrikeAs(AttackKind kind);
    virtual void StartStrike(DeclaredAttack attack);  // an override may change it for this once
    // The two halves of StrikeItself, for an attack that ends in a way of its own.
    bool EndStrike();           // false: it was cancelled, and nothing is to follow
    void Recover(float delay);  // the aura goes out, and it may act again after that time

    void Play(Cue cue);           // at its time, whatever the enemy does meanwhile, unless it is hidden
    void HideFor(float seconds);  // counts as `blocking` for so long: dug in, or in the middle of a dodge
    Sequence ArriveCoroutine() override;

private:
    friend class RosterContract;

    int PickCorePart() const;
    void ShowAura(const EnemyAttack& attack) const;
    void SetTicks(const EnemyAttack& attack);
    void Release();
    float FlightTime() const;
    std::optional<ComingBlow> NextBlowOfStrike() const;
    void During(Cue cue);  // sooner in rage; dropped when this strike is over by then
    Sequence PlayDuring(int ofStrike, Cue cue);
    Sequence ComeRound();

    std::vector<DeclaredAttack> attacks;
    std::optional<EnemyAttack> strike;  // the latest
    int strikesBegun = 0;
    SequenceHandle comingRound, hiding;
};

}  // namespace kv
