#pragma once

#include <string_view>

// The look of solid things. One pair of sources; mesh_painter.cpp picks the variant by defines.
namespace kv::shaders {

inline constexpr std::string_view kMeshVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normalIn;
layout(location = 2) in vec3 outward;
layout(location = 3) in vec2 uvIn;
layout(location = 4) in vec4 colorIn;
layout(location = 5) in float glowIn;

uniform mat4 toClip;
uniform mat4x3 place, normalPlace;
uniform vec4 tint, fog, shadowArea, hullColor;
uniform vec3 eye, toLight;
uniform vec3 hull;  // the width in world units, and its least and most at distance 1
uniform float fogDensity, hullLift;

out vec4 color;
out vec3 normal, toEye, local;
out vec2 uv;
out float glow;

void main() {
    vec3 world = place * vec4(position, 1.0);
    local = position;
#if defined(SHADOW)
    // Flattened onto the ground, a little away from the light, and the fainter the higher it is.
    float height = world.y - shadowArea.w;
    gl_Position = vec4((world.xz + height * vec2(0.08, 0.03) - shadowArea.xy) * shadowArea.z * 2.0, 0.0, 1.0);
    gl_ClipDistance[0] = height - 0.22;
    color = vec4(1.0 - height / 16.0);
#elif defined(HULL)
    float depth = (toClip * vec4(world, 1.0)).w;
    float lowest = world.y < shadowArea.w - 0.1 ? -1e9 : shadowArea.w + 0.02;  // or the ground would hide a foot's line
    float width = clamp(hull.x, hull.y * depth, hull.z * depth);
    world += normalize(normalPlace * vec4(outward, 0.0)) * width;
    world.y = max(world.y, lowest);
    world += normalize(eye - world) * min(width + hullLift, abs(depth) * 0.5);
    gl_Position = toClip * vec4(world, 1.0);
    float haze = depth * fogDensity;
    vec3 ink = mix(colorIn.rgb * tint.rgb * vec3(0.42, 0.36, 0.6), hullColor.rgb, hullColor.a);
    color = vec4(mix(fog.rgb, ink, exp(-haze * haze * 1.6)), 1.0);
#else
    gl_Position = toClip * vec4(world, 1.0);
    normal = normalPlace * vec4(normalIn, 0.0);
#ifdef MATTE
    normal = normalize(normal);
    normal.x = dot(normal, toLight);
#endif
    toEye = eye - world;
    color = colorIn * tint;
    uv = uvIn;
    glow = glowIn;
#endif
})";

inline constexpr std::string_view kMeshFragment = R"(
uniform sampler2D picture, emissionMap, shadows;
uniform vec4 fog, light, shade, skyRim, emission, rim, dissolveEdge, lampColor, shadowArea, noisePlace, picturePlace;
uniform vec3 eye, toLight, halfway, lampAt;
uniform vec2 emissionOffset;
uniform float fogDensity, gloss, unlit, covering, dissolve, emissionEverywhere;

in vec4 color;
in vec3 normal, toEye, local;
in vec2 uv;
in float glow;
out vec4 result;

float Ramp(float from, float to, float value) { return clamp((value - from) * (1.0 / (to - from)), 0.0, 1.0); }

void main() {
#ifdef DISSOLVE
    vec3 p = local * 5.0 * noisePlace.xyx + noisePlace.zwz * 6.283;
    float left = 0.5 + 0.16 * dot(sin(p + 1.7 * sin(p.yzx * 1.3)), vec3(1.0)) - dissolve;
    if (left < 0.0) discard;
#endif
#if defined(SHADOW) || defined(HULL)
    result = color;
#else
    vec4 base = color;
    vec3 emitted = emission.rgb * max(emissionEverywhere, min(glow, 1.0));
#ifdef TEXTURED
    base *= texture(picture, (uv * picturePlace.xy + picturePlace.zw) * vec2(1.0, -1.0));
    base.rgb *= color.a / max(base.a, 0.004);
#endif
#ifdef MAPPED
    emitted *= texture(emissionMap, (uv * picturePlace.xy + emissionOffset) * vec2(1.0, -1.0)).rgb;
#endif
    float squaredDistance = dot(toEye, toEye);
#ifdef MATTE
    // Land fills most of the picture, so it leaves what it can to its vertices.
    vec3 n = normal;
    float facing = normal.x;
#else
    vec3 n = normalize(gl_FrontFacing ? normal : -normal);
    float facing = dot(n, toLight);
#endif

    // Two soft steps from shade to light, and a slope within each, so that round things stay round.
    float lit = 0.62 * smoothstep(0.02, 0.24, facing) + 0.38 * Ramp(-0.3, 0.8, facing);
    float shadow = 0.0;
#ifdef GROUNDED
    vec3 world = eye - toEye;
    vec2 spot = (world.xz - shadowArea.xy) * shadowArea.z + 0.5;
    shadow = texture(shadows, spot).r * Ramp(0.22, 0.15, abs(world.y - shadowArea.w)) * Ramp(0.8, 0.97, n.y);
#endif
    vec3 lighting = mix(shade.rgb * (0.95 + 0.1 * n.y), light.rgb, lit * (1.0 - shadow)) * (1.0 - 0.16 * shadow);
#ifdef LAMP
    vec3 toLamp = lampAt - eye + toEye;
    float reach = max(1.0 - length(toLamp) * lampColor.a, 0.0);
    lighting += lampColor.rgb * reach * reach * (0.6 + 0.4 * dot(n, normalize(toLamp)));
#endif
#ifdef MATTE
    vec4 shown = vec4(base.rgb * mix(lighting, vec3(1.0), min(glow, 1.0)) + emitted, 1.0);
#else
    float grazing = 1.0 - clamp(dot(n, toEye) * inversesqrt(squaredDistance), 0.0, 1.0);
    float glint = dot(n, halfway);
    float shine = gloss * (0.5 * Ramp(0.975, 0.988, glint) + 0.16 * Ramp(0.8, 1.0, glint));
    vec3 shaded = base.rgb * lighting + shine + skyRim.rgb * (min(gloss, 0.5) * 0.55 * Ramp(0.58, 0.82, grazing) * (1.0 - 0.6 * lit));

    // What glows is whitest where it faces the eye, like a bulb.
    vec3 glowing = base.rgb + glow * 0.3 * Ramp(0.35, 0.0, grazing) * max(base.r, max(base.g, base.b));
    vec3 surface = mix(shaded, glowing, max(unlit, min(glow, 1.0))) + emitted;
#ifdef DISSOLVE
    surface = mix(dissolveEdge.rgb * 1.5, surface, Ramp(0.04, 0.07, left));
#endif
    float halo = grazing * grazing * rim.a;
    vec4 shown = mix(vec4(surface, 1.0) * min(base.a, 1.0), vec4(rim.rgb, 1.0), halo);
#endif
    float clear = max(1.0 - squaredDistance * (fogDensity * fogDensity / 8.0), 0.0);
    clear *= clear, clear *= clear, clear *= clear;  // close to exp(-(distance * density)^2)
    result = vec4(mix(fog.rgb * shown.a * covering, shown.rgb, clear), shown.a * covering);
#endif
})";

}  // namespace kv::shaders
