#include "presentation/transform_values.h"

#include <bit>

#include "presentation/color_sets.h"

namespace kv {
namespace {

std::string Text(float number) { return Json(number).Compact(); }
std::string Text(Vector3 v) { return "(" + Text(v.x) + ", " + Text(v.y) + ", " + Text(v.z) + ")"; }
std::string Text(const Color& c) {
    return "(" + Text(c.r) + ", " + Text(c.g) + ", " + Text(c.b) + ", " + Text(c.a) + ")";
}

int Hash(float number) { return number == 0.f ? 0 : std::bit_cast<int>(number); }  // -0 equals 0
int Hash(Vector3 v) { return Hash(v.x) ^ (Hash(v.y) << 2) ^ (Hash(v.z) >> 2); }
int Hash(const Color& c) { return Hash(Vector3{c.r, c.g, c.b}) ^ (Hash(c.a) >> 1); }

bool IsZero(const Color& c) { return c.r * c.r + c.g * c.g + c.b * c.b + c.a * c.a < 1e-10f; }

}  // namespace

TransformValues::TransformValues(const Object* transform, Space space)
    : position(space == Space::LOCAL ? transform->LocalPosition() : transform->Position()),
      rotation(Tween::GetRotation(transform, space)),
      scale(transform->LocalScale()) {}

void TransformValues::ApplyTo(Object* transform) const {
    transform->SetLocalPosition(position);
    transform->SetLocalEuler(rotation);
    transform->SetLocalScale(scale);
}

int TransformValues::GetHashCode() const { return Hash(position) ^ Hash(rotation) ^ Hash(scale); }

std::string TransformValues::ToString() const {
    return "position: " + Text(position) + " rotation: " + Text(rotation) + " scale: " + Text(scale);
}

bool Vector2Color::operator==(const Vector2Color& o) const { return IsZero(x - o.x) && IsZero(y - o.y); }

int Vector2Color::GetHashCode() const { return Hash(x) ^ Hash(y); }

std::string Vector2Color::ToString() const { return "color x: " + Text(x) + " color y: " + Text(y); }

bool Vector3Color::operator==(const Vector3Color& o) const {
    return Vector2Color{x, y} == Vector2Color{o.x, o.y} && IsZero(z - o.z);
}

int Vector3Color::GetHashCode() const { return Hash(x) ^ Hash(y) ^ Hash(z); }

std::string Vector3Color::ToString() const { return Vector2Color{x, y}.ToString() + " color z: " + Text(z); }

bool Vector4Color::operator==(const Vector4Color& o) const {
    return Vector3Color{x, y, z} == Vector3Color{o.x, o.y, o.z} && IsZero(w - o.w);
}

int Vector4Color::GetHashCode() const { return Hash(x) ^ Hash(y) ^ Hash(z) ^ Hash(w); }

std::string Vector4Color::ToString() const { return Vector3Color{x, y, z}.ToString() + " color w: " + Text(w); }

std::string Vector2IntFloat::ToString() const { return "color x: " + std::to_string(x) + " color y: " + Text(y); }

}  // namespace kv
