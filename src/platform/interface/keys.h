#pragma once

// The developer's keys, by their character: 'p', ' '. They are dead unless the run was started
// for development.
namespace kv::Keys {

bool WentDown(char key);  // in this frame

void Press(char key);  // for the window and tests; counts in the next frame
void Dispatch();       // for the engine

}  // namespace kv::Keys
