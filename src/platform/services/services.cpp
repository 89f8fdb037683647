#include "platform/services/services.h"

#include "platform/services/offline_services.h"

namespace kv::Services {
namespace {

struct Running {
    OfflineVibrator vibrator;
    OfflineRemoteConfig remoteConfig;
    OfflineAnalytics analytics;
    OfflineAttribution attribution;
    std::vector<Action> results;
};
PerRun<Running> running;

}  // namespace

Vibrator& vibrator() { return running->vibrator; }
RemoteConfig& remoteConfig() { return running->remoteConfig; }
Analytics& analytics() { return running->analytics; }
Attribution& attribution() { return running->attribution; }
std::string_view AppVersion() { return KV_VERSION; }

void HandOver(Action result) { running->results.push_back(std::move(result)); }

void DeliverResults() {
    for (const Action& result : std::exchange(running->results, {})) Invoke(result);
}

}  // namespace kv::Services
