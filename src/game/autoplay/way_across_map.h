#pragma once

namespace kv {

class Button;

// What a player who only wants to get on taps on the planet map: the flight, the way back to the planet in
// play, its lock, a box that waits, or the easiest mission. None while the map takes no such tap.
Button* WayAcrossMap();

}  // namespace kv
