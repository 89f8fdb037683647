#pragma once

namespace kv {

// For development and tests, before the scene is loaded: makes the record that of a player who has just
// reached this planet, with all before it complete, and on the map's first level if it was on a lower one.
void StartRecordOnPlanet(int planet_id_total);

}  // namespace kv
