#include "platform/interface/screen.h"

#include "platform/interface/canvas.h"

namespace kv {
namespace {

constexpr float kDpiIfUnknown = 160.f;
constexpr float kCmPerInch = 2.54f;

}  // namespace

PerRun<Screen::Display> Screen::display;

float Screen::Dpi() { return display->dpi >= 1.f ? display->dpi : kDpiIfUnknown; }

float Screen::PixelsToCm(float pixels) { return pixels / Dpi() * kCmPerInch; }

void Screen::SetResolution(int width, int height, bool wantFullScreen) {
    fullScreen = wantFullScreen;
    Resize(width, height);
}

void Screen::ResizeWithin(int width, int height, float widestAspect) {
    const int fitted = Clamp(RoundToInt(static_cast<float>(height) * widestAspect), 1, Max(width, 1));
    Resize(fitted, Clamp(RoundToInt(static_cast<float>(fitted) / kLongPhoneAspect), 1, Max(height, 1)));
}

void Screen::Resize(int width, int height) {
    if (width < 1 || height < 1) return;  // a minimised window keeps its layout
    display->width = width;
    display->height = height;
    Canvas::FitAllToScreen();
}

}  // namespace kv
