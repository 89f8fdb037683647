#pragma once

// Records for development and tests. Each is written before the scene is loaded.
namespace kv {

void MarkMenuTutorialsAsSeen();
void MarkTutorialsAsSeen();  // so that no hand, spotlight or plea for stars takes the menu
// A player well into the game, with a long name, large sums and boxes to open.
void WriteWellFilledRecord();

}  // namespace kv
