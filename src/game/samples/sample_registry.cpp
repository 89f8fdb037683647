#include "game/samples/sample_registry.h"

#include <stdexcept>

namespace kv {

SampleRegistry::SampleRegistry() {
    AddInventory();
    AddLevelEnd();
    AddMap();
    AddProgression();
    AddPublisherSdk();
    AddPvp();
    AddShop();
    AddUi();
}

const SampleRegistry::Sample& SampleRegistry::Of(const Panel& panel) {
    static const SampleRegistry all;
    const auto found = all.samples.find(panel.Type().name);
    if (found != all.samples.end()) return found->second;
    throw std::runtime_error(std::string(panel.Type().name) + " has no sample: add one in src/game/samples/");
}

}  // namespace kv
