#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "enemies/enemy_types.h"

namespace kv {

class Enemy;

// Makes an enemy of any type show each of its attacks, for the tests and the pictures of the whole
// roster. It works in a running fight, steps the engine, and seeds the game's chance.
namespace Sparring {

// A way to bring one attack about.
struct Move {
    std::string name;  // of its trigger
    bool altered = false;
    std::uint64_t lostParts = 0;  // a bit for each
    std::uint64_t seed = 0;
    int attacksBefore = 0;  // chosen and broken off
};

// It stands in the place of the current enemy, has made its entrance, and does only what it is told.
// Unless the setup says otherwise, its health and damage are the plain figures of its type.
Enemy& Face(Enemy& enemy, FightSetup setup = {}, bool rage = false);
// All the attacks that it chooses by itself, in either variant and after the loss of parts.
std::vector<Move> FindMoves(Enemy& enemy);
// Faces the enemy afresh, and lets it begin that attack.
void Begin(Enemy& enemy, const Move& move);

void LoseParts(const Enemy& enemy, std::uint64_t parts);  // a bit for each
void Wait(float seconds);                                 // in long frames; the robot stays on its feet
void Heal();                                              // the robot

}  // namespace Sparring
}  // namespace kv
