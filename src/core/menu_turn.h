#pragma once

namespace kv {

class BlockingTicket;

// May something begin by itself over the main menu now? Whoever wants to asks here, at the moment when it really
// begins, so again after a delay of its own. docs/screens.md tells who that is, and in which order they come.
namespace MenuTurn {

struct Asker {
    const BlockingTicket* ticket = nullptr;  // if it may hold the menu's queue
    bool popupIsOpening = false;             // its own has set out already
    bool isLesson = false;                   // lessons go before all others
};
bool IsFree(const Asker& asker = {});

}  // namespace MenuTurn
}  // namespace kv
