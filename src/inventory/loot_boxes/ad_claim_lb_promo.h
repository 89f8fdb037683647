#pragma once

#include "ui/offers/promo_popup.h"

namespace kv {

class ParticleSystem;

// The popup that offers green boxes for an advertisement.
class AdClaimLB_Promo final : public PromoPopup {
public:
    static inline Ref<AdClaimLB_Promo> inst;

    bool TryToShowUp() { return Open(); }
    void Hide(bool claim);  // a claim for which there is no advertisement leaves it open

    // scene
    Text* txt_x3 = nullptr;
    std::vector<Object*> rts_boxes, rts_positions;  // the boxes stay upright while their places turn
    Object* rt_rotCenter = nullptr;
    MyButton* btn_claim = nullptr;
    Rect* rt_adsImgWrapper = nullptr;
    Object* rt_claimTxt = nullptr;
    ParticleSystem* particles = nullptr;
    Curve curve_inOut_loop;

    void Describe(auto& fields) {
        PromoPopup::Describe(fields);
        KV_FIELDS(txt_x3, rts_boxes, rts_positions, rt_rotCenter, btn_claim, rt_adsImgWrapper, rt_claimTxt);
        KV_FIELDS(particles, curve_inOut_loop);
    }
    void OnLoaded(Reader& reader) override;
    void OnCreate() override;
    void ShowSample(int /*face*/) override { TryToShowUp(); }

private:
    void OnOpening() override;
    void OnClosing() override;
    void OnClosed() override;

    TweenValue *tween_x3_claim_scale = nullptr, *tween_rotator = nullptr, *tween_adsWrapperFX = nullptr;
};

}  // namespace kv
