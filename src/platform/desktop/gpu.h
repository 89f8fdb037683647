#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "platform/base/math.h"

// Owners of the few kinds of OpenGL objects that the drawing uses.
namespace kv::gpu {

using Matrix4 = std::array<float, 16>;  // by columns

// Drawings of nothing, after which the driver has compiled what the real ones need. Each takes a moment.
using Rehearsals = std::vector<std::function<void()>>;

bool IsSoftware();

class Owner {
public:
    Owner() = default;
    Owner(const Owner&) = delete;
    Owner& operator=(const Owner&) = delete;
};

class Program : Owner {
public:
    // Both sources are compiled with `defines` before them.
    Program(std::string_view vertexSource, std::string_view fragmentSource, std::string_view defines = {});
    ~Program();

    void Use() const;
    // Of the program in use. The names must be literals.
    void Set(const char* name, int value);
    void Set(const char* name, float value);
    void Set(const char* name, Vector2 value);
    void Set(const char* name, Vector3 value);
    void Set(const char* name, const Color& value);
    void Set(const char* name, const Matrix& value);  // a mat4x3
    void Set(const char* name, const Matrix4& value);

private:
    int Location(const char* name);

    unsigned id;
    std::vector<std::pair<const char*, int>> locations;
};

class Texture : Owner {
public:
    enum class Channels { ONE, FOUR };

    Texture(int width, int height, Channels kind, const void* pixels = nullptr);
    ~Texture();

    void Bind(int unit = 0) const;
    void Write(int x, int y, int width, int height, const void* pixels);
    // For a square one: its half, the half of that, and so on down to one pixel. A software driver could make them,
    // but would compile a shader for it, which takes longer than several frames.
    void WriteSmallerCopies(const std::uint8_t* pixels);
    void MakeRepeating();
    unsigned Id() const { return id; }
    Vector2 Size() const { return size; }

private:
    unsigned id = 0;
    Channels channels;
    Vector2 size;
};

// Triangles whose vertices are runs of floats; `layout` tells how many each attribute has.
class Geometry : Owner {
public:
    explicit Geometry(std::initializer_list<int> layout);
    ~Geometry();

    void Upload(std::span<const std::byte> vertices, std::span<const std::uint32_t> indices);
    void Draw(std::size_t indexCount) const;
    void Draw(std::span<const std::uint32_t> indices) const;  // these, which replace the uploaded ones

private:
    unsigned array = 0;
    std::array<unsigned, 2> buffers{};
};

// Where drawing lands: a target, or a part of the window. It has depth and stencil.
struct Area {
    void Bind() const;
    void Erase() const;  // binds it, and leaves its colours transparent

    unsigned framebuffer = 0;  // 0: the window's
    int x = 0, y = 0, width = 0, height = 0;
};

// A picture to draw into, with depth and stencil.
class Target : Owner {
public:
    Target(int widthInPixels, int heightInPixels, int samples = 0);
    ~Target();

    Area Whole() const { return {id, 0, 0, width, height}; }
    void Bind() const { Whole().Bind(); }
    const Texture& Picture() const { return *picture; }  // only of one without several samples
    void CopyTo(const Area& area) const;
    std::vector<std::uint8_t> Pixels() const;  // RGBA, from the bottom row up

    const int width, height;

private:
    unsigned id = 0;
    std::array<unsigned, 2> storage{};
    std::optional<Texture> picture;
};

// How long it takes to draw what lies between Start and Stop, until the last pixel is filled.
class Stopwatch : Owner {
public:
    Stopwatch();
    ~Stopwatch();

    void Start();
    void Stop();
    float Seconds() const;  // waits for that pixel

private:
    unsigned end = 0;
    std::int64_t start = 0;
};

// A software driver keeps all triangles until its threads have filled them, and would take megabytes for a long queue.
class Backlog : Owner {
public:
    ~Backlog();

    void Flush();  // has what was drawn so far filled; waits only while plenty is left to do

private:
    static constexpr std::size_t kLongest = 2;

    std::array<void*, kLongest> fences{};
    std::size_t oldest = 0;
};

}  // namespace kv::gpu
