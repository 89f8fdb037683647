#include "platform/services/store_sheet.h"

#include "platform/engine.h"
#include "platform/interface/groups.h"
#include "platform/interface/text.h"

namespace kv {
namespace {

constexpr float kRiseTime = 0.3f;

}  // namespace

KV_COMPONENT(StoreSheet);

void StoreSheet::Show(Showing showing) {
    auto* sheet = Engine::Current().Load("services/store_sheet")->Get<StoreSheet>();
    sheet->title->text = showing.title;
    sheet->price->text = showing.price;
    sheet->terms->text = showing.terms;
    sheet->showing = std::move(showing);
    sheet->Open();
}

void StoreSheet::OnAdvanced() {
    const float left = 1.f - Clamp01(SecondsUp() / kRiseTime);
    shade->alpha = 1.f - left;
    paper->SetAnchoredY(-paper->Height() * left * left * left);
    if (showing.answersAfter && SecondsUp() >= *showing.answersAfter) Answer(showing.answer);
}

void StoreSheet::Answer(bool buys) {
    if (Up() != this) return;
    Dismiss();
    showing.onAnswered(buys);
}

}  // namespace kv
