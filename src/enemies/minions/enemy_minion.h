#pragma once

#include "enemies/modules/small_creature.h"
#include "presentation/transform_values.h"

namespace kv {

class EnemyContract;

// A small creature that fights beside an enemy, which never counts it as a body part. Its clips drive
// it: the idle clip has it draw its next action, and the attack clip says when the attack is delivered.
class EnemyMinion : public SmallCreature, public AimedMinion {
public:
    enum class TypeAction { Attack = 0, Move = 1 };
    enum class MinionState { Idle = 0, Attack = 1, Move = 2 };

    // For its enemy, in the order of a fight.
    void Init(int ID);
    void Prepare(float enemyHealth, float enemyDamage, float multiplier);  // leaves it hidden
    void Arrive(float delay);
    virtual bool DealDamge(float amount);  // true if that destroys it
    virtual void PlayerDefeated();
    virtual void PlayerRevive();
    virtual void OnPlayerLostLevel();
    void Disable() override;

    // For its clips.
    void OnStateIdle();
    void ResetAction();  // draws the next action, if it has none
    virtual void OnStartAttack() {}
    virtual void OnEndAttack();
    virtual void OnGetHit();

    void RandomAction();
    int MinionID() const override { return minionID; }

    int minionID = -1;  // its place in its enemy's list
    MinionState minionState = MinionState::Idle;
    TypeAction typeAction = TypeAction::Attack;  // the one drawn last

    // scene
    float percentHp = 10.f, percentDMG = 10.f;  // of its enemy's
    float percentAttack = 0.3f;                 // the share of its actions that are attacks
    float timeDelayAttackMin = 2.5f, timeDelayAttackMax = 3.5f;
    bool interruptSkill = false;      // a hit breaks its attack off
    float speedMove = 1.f;            // moves a second
    std::vector<Object*> posTargets;  // the spots between which it moves
    Object* parentExplosion = nullptr;
    MinionColliderTrigger* enemyModuleTrigger = nullptr;  // default: the first on it or below

    void Describe(Fields& fields);
    void OnLoaded(Reader& reader) override;
    void OnFrame() override;

protected:
    // What a kind is.
    virtual void BindClips(EnemyContract& contract) = 0;  // its triggers, and what it needs of their clips
    virtual void InitKind() {}
    virtual void PrepareKind() {}
    virtual void ShowUp() = 0;
    virtual void Attack() = 0;
    virtual void StopAttack() = 0;
    virtual void Move() = 0;
    virtual void StopMove() { OnMinionMove.Stop(); }

    virtual Object* GetPosTarget();
    void SetOutlined(bool shown) override;

    // Its ways are measured in its holder, so that they go along when its enemy moves.
    Vector3 InHolder(const Object* target) const;
    Sequence Travel(const Object* target, float speed, const Object* facing = nullptr);
    void FlyToNextSpot(const Object* facing);

    SequenceHandle OnMinionMove;

private:
    using EnemyModule::Init;
    using EnemyModule::Prepare;

    Sequence ArriveAfter(float delay);
    Sequence MinionMove(const Object* target, const Object* facing);
    Sequence LeaveAfter(float delay);
    void Flinch();
    void Explode();
    void StopAction();

    SequenceHandle arrival;
    TransformValues explosionPose;
    bool isAction = false;  // the wait before an action runs
    bool isAttack = false;
    bool isPlayerDie = false;
    float timeDelayAction = 0.f;
    int indexTarget = 0;
};

}  // namespace kv
