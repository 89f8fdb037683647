#pragma once

#include "map/ui/planets_menu.h"
#include "support/game_run.h"

namespace kv {

class Button;

// The real game on the planet map, with fights that are decided at once.
//
//     MapRun game;        // at level 5 on the first planet, with its first pack, at rest
//     game.WinMission();  // and the map is back, and begins to celebrate
class MapRun : public GameRun {
public:
    static constexpr int kAsStored = -1;
    static constexpr float kStride = 0.2f;  // the frames in which it hurries on

    // `writeRecord` comes before the scene is loaded. With kAsStored the record on the disk is left as it is.
    explicit MapRun(int planet = 0, const Action& writeRecord = {}, RunSettings settings = {},
                    BootScreen boot = BootScreen::SKIPPED);

    bool Settle();  // steps until the map takes a tap, or offers its flight
    void Tap(const Button* button);

    void WinMission(int pointerID = -1);  // -1: the first that is open
    void WinPack();                       // all its missions; the last win has just come back to the map
    // Taps whatever leads on, box, lock and flight too, and wins every mission that it would start.
    bool PlayUntil(const std::function<bool()>& condition, float realSecondsAtMost = 600.f);

    static PlanetScene& Planet() { return *PlanetsSceneController::inst->currPlanet; }
    static MissionPointer& PointerAt(int pointerID) { return *Planet().list_pointers[pointerID]; }

private:
    void WinChosenMission();
};

}  // namespace kv
