#pragma once

#include "platform/scene/component.h"

namespace kv {

class Graphic;
class Image;

// The boot screen: it fades in, fills its bar, lets the game enter its first state, and leaves.
class LoadScreen_my : public Component {
public:
    static inline Signal<> ended;  // the menu is visible: windows may now open by themselves

    // scene
    std::vector<Graphic*> images_all;  // faded together
    Image* img_fill = nullptr;
    Object* blackout = nullptr;  // hides the unprepared world until the fade-in covers it
    float time_showHide = 0.3f;
    float time_loading = 2.5f;
    float time_sustain = 0.5f;

    void Describe(auto& fields) {
        KV_FIELDS(images_all, img_fill, blackout);
        KV_RANGE(time_showHide, 0.01, 60);
        KV_RANGE(time_loading, 0.01, 60);
        KV_RANGE(time_sustain, 0, 60);
    }

private:
    enum class Stage { FADE_IN, BAR, HOLD, FADE_OUT };

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void Begin(Stage next);
    void SetAlpha(float alpha);

    float timeCapacitor = 0.f;  // spent in this stage
    Stage stage = Stage::FADE_IN;
};

}  // namespace kv
