#include "inventory/loot_boxes/ad_claim_lb_promo.h"

#include "core/remote/my_firebase_remote_config.h"
#include "inventory/loot_boxes/loot_boxes_ad_claim_btn.h"
#include "platform/base/number_text.h"
#include "platform/graphics/particle_system.h"
#include "platform/interface/button.h"
#include "platform/interface/image.h"
#include "platform/interface/text.h"
#include "presentation/sound_player.h"
#include "presentation/tween_shorthand.h"

namespace kv {
namespace {

constexpr float kShowVolume = 0.9f;
constexpr float kNoThanksDelay = 0.5f, kNoThanksTime = 1.f;
constexpr float kStarTime = 3.f, kStarDegrees = 90.f;
constexpr float kBlurFadeTime = 1.3f, kBlurTiltTime = 2.f, kBlurDegrees = 2.f;
constexpr float kPulseTime = 0.9f, kPulseFrom = 0.97f, kPulseGrowth = 0.1f;
constexpr float kRoundaboutTime = 2.7f;
constexpr float kIconShakeTime = 0.65f, kIconShakePause = 2.f, kIconShakeHeight = 9.f;

void Turn(Object* object, float degrees) { object->SetLocalEuler({0.f, 0.f, degrees}); }

void SetSwinging(TweenValue& tween, float seconds, ValueCallback update) {
    tween.Set(seconds, update, Easing::InOutQuad::inst);
    PingPong(tween);
}

}  // namespace

KV_COMPONENT(AdClaimLB_Promo);

void AdClaimLB_Promo::OnLoaded(Reader& reader) {
    Panel::OnLoaded(reader);
    reader.Require(rts_boxes.size() == rts_positions.size(), "each of rts_boxes needs one of rts_positions");
}

void AdClaimLB_Promo::OnCreate() {
    inst = this;
    showTime = time_show;
    hideTime = time_hide;
    btn_claim->onDown = [this] { Hide(/*claim=*/true); };
    btn_noThanks->onUp = [this] { Hide(/*claim=*/false); };
    noThanksAlpha = txtBtn_noThanks->color.a;
    tween_show_noThanks.Set(
        kNoThanksTime, [this](float share) { FadeNoThanks(share); }, Easing::InOutQuad::inst);
    InitHeaderMotions();
    InitBodyMotions();
    Panel::OnCreate();
}

void AdClaimLB_Promo::InitHeaderMotions() {
    starAlpha = img_star->color.a;
    blurAlphas = {img_headerBlur_1->color.a, img_headerBlur_2->color.a};
    declinStart_headerBlurs = {img_headerBlur_1->object->LocalEuler().z, img_headerBlur_2->object->LocalEuler().z};

    SetSwinging(tween_star, kStarTime, [this](float share) { Turn(img_star->object, kStarDegrees * share); });
    SetSwinging(tween_headerBlur_alpha, kBlurFadeTime, [this](float share) {
        img_headerBlur_1->SetAlpha(blurAlphas[0] * share);
        img_headerBlur_2->SetAlpha(blurAlphas[1] * (1.f - share));
    });
    SetSwinging(tween_headerBlur_declin, kBlurTiltTime, [this](float share) {
        Turn(img_headerBlur_1->object, declinStart_headerBlurs[0] + kBlurDegrees * share);
        Turn(img_headerBlur_2->object, declinStart_headerBlurs[1] + kBlurDegrees * (1.f - share));
    });
}

void AdClaimLB_Promo::InitBodyMotions() {
    SetSwinging(tween_x3_claim_scale, kPulseTime, [this](float share) {
        for (Object* pulsing : {txt_x3->object, rt_claimTxt}) pulsing->SetLocalScale(kPulseFrom + kPulseGrowth * share);
    });

    tween_rotator.Set(kRoundaboutTime, [this](float share) {
        Turn(rt_rotCenter, curve_inOut_loop.Evaluate(share) * 360.f);
        for (std::size_t i = 0; i < rts_boxes.size(); ++i) rts_boxes[i]->SetPosition(rts_positions[i]->Position());
    });
    Repeat(tween_rotator);

    adsWrapperPos = rt_adsImgWrapper->AnchoredPosition();
    tween_adsWrapperFX.Set(kIconShakeTime, [this](float share) {
        rt_adsImgWrapper->SetAnchoredY(adsWrapperPos.y + kIconShakeHeight * curve_elast_shake.Evaluate(share));
    });
    Repeat(tween_adsWrapperFX, kIconShakePause);
}

void AdClaimLB_Promo::OnOpening() {
    txt_x3->text = "x" + ToText(*MyFirebaseRemoteConfig::how_many_free_box_per_RV);
    noThanks_alphaDiff = noThanksAlpha;
    FadeNoThanks(0.f);
    tween_show_noThanks.Start(kNoThanksDelay);

    for (TweenValue* blur : {&tween_headerBlur_alpha, &tween_headerBlur_declin})
        Run(*blur, Tween::RandomBoolean() ? Tween::Direction::FORWARD : Tween::Direction::BACKWARD, blur->time());
    for (TweenValue* motion : {&tween_star, &tween_x3_claim_scale, &tween_rotator, &tween_adsWrapperFX})
        motion->Start();
    particles->Play();
    SoundPlayer::inst->PlaySoundFX(sound_showUp, kShowVolume);
}

void AdClaimLB_Promo::Pose(float shown) {
    Panel::Pose(shown);
    img_star->SetAlpha(starAlpha * shown);
    const float leaving = Easing::OutQuad::Evaluate(shown);
    rt_headerWrapper->object->SetLocalScale(IsClosing() ? leaving : curve_outBack.Evaluate(shown));
    rt_bgWrapper->object->SetLocalScale({1.f, IsClosing() ? leaving : curve_elasticIn.Evaluate(shown), 1.f});
    if (IsClosing()) FadeNoThanks(Easing::InOutQuad::Evaluate(shown));
}

void AdClaimLB_Promo::FadeNoThanks(float share) {
    txtBtn_noThanks->SetAlpha(noThanksAlpha * noThanks_alphaDiff * share);
}

void AdClaimLB_Promo::Hide(bool claim) {
    if (!IsOn()) return;
    SoundPlayer::inst->PlayButtonClick();
    if (!claim || LootBoxes_AdClaimBtn::inst->OnClickAdClaim()) Close();
}

void AdClaimLB_Promo::OnClosing() {
    noThanks_alphaDiff = txtBtn_noThanks->color.a;
    tween_show_noThanks.Break();
    particles->Stop();
}

void AdClaimLB_Promo::OnClosed() {
    particles->Clear();
    for (TweenValue* motion : {&tween_show_noThanks, &tween_star, &tween_headerBlur_alpha, &tween_headerBlur_declin,
                               &tween_x3_claim_scale, &tween_rotator, &tween_adsWrapperFX})
        motion->Break();
}

}  // namespace kv
