#pragma once

#include "platform/base/signal.h"

// Pay out currency. It is in the record at once, while its counter climbs as the icons land. Another payout of the
// same currency ends that flight, and runs its `onLanded` first.
namespace kv::Payout {

void Coins(int amount, Action onLanded = {});
void Cores(int amount, Action onLanded = {});
void Skipits(int amount, Action onLanded = {});

}  // namespace kv::Payout
