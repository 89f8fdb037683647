#include "platform/graphics/material.h"

#include "platform/base/journal.h"

namespace kv {
namespace {

template <class T>
struct Property {
    std::string_view name;
    T Material::*member;
};

constexpr Property<Color> kColors[] = {{"_Color", &Material::color}, {"_EmissionColor", &Material::emission}};
constexpr Property<float> kFloats[] = {{"_DissolveAmount", &Material::dissolve}};
constexpr Property<const Sprite*> kTextures[] = {{"_MainTex", &Material::texture},
                                                 {"_EmissionMap", &Material::emissionMap}};

template <class T, std::size_t N>
T Material::*Find(const Property<T> (&properties)[N], std::string_view name) {
    for (const Property<T>& property : properties) {
        if (property.name == name) return property.member;
    }
    Log::Error("A material has no property " + std::string(name) + " of this kind");
    return nullptr;
}

template <class T>
T Get(const Material& material, T Material::*member) {
    return member != nullptr ? material.*member : T{};
}

template <class T>
void Set(Material& material, T Material::*member, T value) {
    if (member != nullptr) material.*member = value;
}

}  // namespace

Color Material::GetColor(std::string_view property) const { return Get(*this, Find(kColors, property)); }
void Material::SetColor(std::string_view property, Color value) { Set(*this, Find(kColors, property), value); }
void Material::SetFloat(std::string_view property, float value) { Set(*this, Find(kFloats, property), value); }
void Material::SetTexture(std::string_view property, const Sprite* value) {
    Set(*this, Find(kTextures, property), value);
}

}  // namespace kv
