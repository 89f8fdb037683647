#pragma once

#include "presentation/kit/panel.h"

namespace kv {

class AudioClip;
class MyButton;
class ParticleSystem;
class Text;

// The popup that offers green boxes for an advertisement. The shop's own promos borrow its times, curves and sound.
class AdClaimLB_Promo final : public Panel {
public:
    static inline Ref<AdClaimLB_Promo> inst;

    bool TryToShowUp() { return Open(); }
    void Hide(bool claim);  // a claim for which there is no advertisement leaves it open
    bool IsActive() const { return !IsOff(); }

    // scene
    Image* img_star = nullptr;
    Rect* rt_headerWrapper = nullptr;
    Image* img_headerBlur_1 = nullptr;
    Image* img_headerBlur_2 = nullptr;
    Rect* rt_bgWrapper = nullptr;
    Text* txt_x3 = nullptr;
    std::vector<Object*> rts_boxes, rts_positions;  // the boxes stay upright while their places turn
    Object* rt_rotCenter = nullptr;
    MyButton* btn_claim = nullptr;
    Rect* rt_adsImgWrapper = nullptr;
    Object* rt_claimTxt = nullptr;
    MyButton* btn_noThanks = nullptr;
    Text* txtBtn_noThanks = nullptr;
    ParticleSystem* particles = nullptr;
    Curve curve_outBack, curve_elasticIn, curve_inOut_loop, curve_elast_shake;
    float time_show = 0.35f, time_hide = 0.15f;
    const AudioClip* sound_showUp = nullptr;

    void Describe(auto& fields) {
        Panel::Describe(fields);
        KV_FIELDS(img_star, rt_headerWrapper, img_headerBlur_1, img_headerBlur_2, rt_bgWrapper, txt_x3);
        KV_FIELDS(rts_boxes, rts_positions, rt_rotCenter, btn_claim, rt_adsImgWrapper, rt_claimTxt);
        KV_FIELDS(btn_noThanks, txtBtn_noThanks, particles, time_show, time_hide, sound_showUp);
        KV_FIELDS(curve_outBack, curve_elasticIn, curve_inOut_loop, curve_elast_shake);
    }
    void OnLoaded(Reader& reader) override;
    void OnCreate() override;
    void ShowSample(int /*face*/) override { TryToShowUp(); }

private:
    void Pose(float shown) override;
    void OnOpening() override;
    void OnClosing() override;
    void OnClosed() override;

    void InitHeaderMotions();
    void InitBodyMotions();
    void FadeNoThanks(float share);

    float starAlpha = 1.f, noThanksAlpha = 1.f, noThanks_alphaDiff = 1.f;
    std::array<float, 2> blurAlphas{}, declinStart_headerBlurs{};
    Vector2 adsWrapperPos;
    TweenValue tween_show_noThanks, tween_star, tween_headerBlur_alpha, tween_headerBlur_declin;
    TweenValue tween_x3_claim_scale, tween_rotator, tween_adsWrapperFX;
};

}  // namespace kv
