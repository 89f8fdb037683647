#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace kv {

// A JSON value. Members keep their order. Asking for the wrong kind, or for a member that is not
// there, gives an empty answer and never fails.
class Json {
public:
    enum class Kind : std::uint8_t { NONE, BOOL, INTEGER, REAL, TEXT, LIST, MAP };
    // A template only so that it can hold a Json before this class is complete.
    template <class Value>
    struct NameAnd {
        std::string name;
        Value value;
    };
    using Member = NameAnd<Json>;

    Json() = default;
    Json(bool value) : kind(Kind::BOOL), integer(value ? 1 : 0) {}
    Json(int value) : Json(std::int64_t{value}) {}
    Json(std::int64_t value) : kind(Kind::INTEGER), integer(value), real(static_cast<double>(value)) {}
    Json(float value);  // written with the fewest digits that read back as this float
    Json(double value) : kind(Kind::REAL), real(value) {}
    Json(std::string value) : kind(Kind::TEXT), text(std::move(value)) {}
    Json(const char* value) : Json(std::string(value)) {}
    static Json List();
    static Json Map();

    // Comments are allowed. Every value remembers `origin`, for error texts.
    static std::optional<Json> Parse(std::string_view source, std::string* problem = nullptr,
                                     std::string_view origin = {});
    std::string Compact() const;
    std::string Indented() const;

    Kind GetKind() const { return kind; }
    bool IsNone() const { return kind == Kind::NONE; }
    bool IsBool() const { return kind == Kind::BOOL; }
    bool IsInteger() const { return kind == Kind::INTEGER; }
    bool IsNumber() const { return kind == Kind::INTEGER || kind == Kind::REAL; }
    bool IsText() const { return kind == Kind::TEXT; }
    bool IsList() const { return kind == Kind::LIST; }
    bool IsMap() const { return kind == Kind::MAP; }

    bool Bool() const { return integer != 0; }
    std::int64_t Integer() const { return integer; }
    double Number() const { return real; }
    const std::string& Text() const { return text; }
    const std::vector<Json>& Items() const { return items; }
    const std::vector<Member>& Members() const { return members; }
    const Json* Find(std::string_view name) const;
    const Json& operator[](std::string_view name) const;  // none when missing
    std::string_view Origin() const { return origin; }

    std::vector<Json>& Items() { return items; }
    std::vector<Member>& Members() { return members; }
    Json* Find(std::string_view name);
    Json& Add(Json item);                          // to a list
    Json& Set(std::string_view name, Json value);  // in a map
    void Remove(std::string_view name);

private:
    friend class JsonBuilder;

    Kind kind = Kind::NONE;
    std::int64_t integer = 0;
    double real = 0.;
    std::string text;
    std::vector<Json> items;
    std::vector<Member> members;
    std::string_view origin;
};

}  // namespace kv
