#pragma once

#include <vector>

#include "combat/damage_type.h"
#include "platform/scene/component.h"

namespace kv {

class Enemy;

// Shots that fly straight at a point before the player, several at a time. One that he dodges hurts
// nobody and flies on past him. Scene fields of the type that fires them.
class StraightShot {
public:
    enum class Miss { TOWARD_PLAYER = -1, TOWARD_ENEMY = 1 };  // the way along the depth axis that it flies on
    struct Kind {
        float damage = 0.f;
        DamageType type = DamageType::PROJECTILE;
        Miss miss = Miss::TOWARD_PLAYER;
        Action onHit = {};  // before the damage
        int atOnce = 2;     // so many are made in advance
    };

    void Init(Enemy& shooter, Kind ofShots);
    void Fire(const Object* start);
    float FlightTime() const { return 1.f / speedBullet; }

    // scene: the type's Describe calls this one
    Object* bullet = nullptr;  // the template, hidden
    Object* posTarget = nullptr;
    float speedBullet = 2.5f;  // flights a second

    void Describe(Fields& fields);

private:
    Object* MakeShot();
    Sequence Fly(Object* shot, Vector3 from);

    Enemy* enemy = nullptr;
    Kind kind;
    std::vector<Object*> shots;  // a hidden one is free
};

}  // namespace kv
