#include "platform/interface/keys.h"

#include <string>

#include "platform/engine.h"

namespace kv::Keys {
namespace {

PerRun<std::string> waiting;
PerRun<std::string> thisFrame;

}  // namespace

bool WentDown(char key) { return thisFrame->find(key) != std::string::npos; }

void Press(char key) {
    if (Engine::Settings().development) waiting->push_back(key);
}

void Dispatch() {
    if (waiting->empty() && thisFrame->empty()) return;
    thisFrame->swap(*waiting);
    waiting->clear();
}

}  // namespace kv::Keys
