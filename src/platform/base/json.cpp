#include "platform/base/json.h"

#include <array>
#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>

#include "platform/base/names.h"

namespace kv {

// Builds values from the parser's events, without a second tree in between.
class JsonBuilder final : public nlohmann::json::json_sax_t {
public:
    explicit JsonBuilder(std::string_view file) : origin(Intern(file)) {}

    bool null() override { return Place({}) != nullptr; }
    bool boolean(bool value) override { return Place(value) != nullptr; }
    bool number_integer(std::int64_t value) override { return Place(value) != nullptr; }
    bool number_unsigned(std::uint64_t value) override {
        return Place(std::in_range<std::int64_t>(value) ? Json(static_cast<std::int64_t>(value))
                                                        : Json(static_cast<double>(value))) != nullptr;
    }
    bool number_float(double value, const std::string&) override { return Place(value) != nullptr; }
    bool string(std::string& value) override { return Place(value) != nullptr; }
    bool binary(binary_t&) override { return false; }
    bool start_object(std::size_t) override { return Open(Json::Map()); }
    bool start_array(std::size_t) override { return Open(Json::List()); }
    bool end_object() override { return Close(); }
    bool end_array() override { return Close(); }
    bool key(std::string& name) override {
        open.back()->members.push_back({std::move(name), {}});
        return true;
    }
    bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception& error) override {
        const std::string_view what = error.what();
        problem = what.substr(what.find("] ") + 2);
        return false;
    }

    Json result;
    std::string problem;

private:
    // Values are copied and freed recursively, so a stored text must not choose the depth.
    static constexpr std::size_t kDeepest = 128;

    Json* Place(Json value) {
        value.origin = origin;
        if (open.empty()) return &(result = std::move(value));
        if (open.back()->IsList()) return &open.back()->Add(std::move(value));
        return &(open.back()->members.back().value = std::move(value));
    }
    bool Open(Json container) {
        if (open.size() == kDeepest) {
            problem = "nested too deeply";
            return false;
        }
        Json* placed = Place(std::move(container));
        if (open.size() == scratch.size()) scratch.emplace_back();
        SwapContents(*placed, scratch[open.size()]);
        open.push_back(placed);
        return true;
    }
    static void SwapContents(Json& a, Json& b) {
        a.items.swap(b.items);
        a.members.swap(b.members);
    }
    template <class Entry>
    static void MoveAll(std::vector<Entry>& from, std::vector<Entry>& to) {
        to.assign(std::move_iterator(from.begin()), std::move_iterator(from.end()));
        from.clear();
    }
    bool Close() {
        Json &closed = *open.back(), &filled = scratch[open.size() - 1];
        SwapContents(closed, filled);
        MoveAll(filled.items, closed.items);
        MoveAll(filled.members, closed.members);
        open.pop_back();
        return true;
    }

    std::string_view origin;
    std::vector<Json*> open;
    std::vector<Json> scratch;  // room to grow in, for each depth: a list or a map is allocated once, at its size
};

namespace {

template <class Number>
std::string ShortestText(Number value) {
    std::array<char, 32> buffer{};
    return {buffer.data(), std::to_chars(buffer.data(), buffer.data() + buffer.size(), value).ptr};
}

std::string RealText(double value) {
    if (!std::isfinite(value)) return "null";
    const std::string text = ShortestText(value);
    return text.find_first_of(".e") == std::string::npos ? text + ".0" : text;
}

std::string Quoted(const std::string& text) {
    return nlohmann::json(text).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

void Write(const Json& value, bool indented, std::size_t depth, std::string& out) {
    const auto newLine = [&](std::size_t level) {
        if (indented) out.append("\n").append(2 * level, ' ');
    };
    const auto writeAll = [&](char opening, const auto& entries, char closing, const auto& writeEntry) {
        out += opening;
        for (const auto& entry : entries) {
            if (&entry != entries.data()) out += ',';
            newLine(depth + 1);
            writeEntry(entry);
        }
        if (!entries.empty()) newLine(depth);
        out += closing;
    };
    switch (value.GetKind()) {
        case Json::Kind::NONE: out += "null"; break;
        case Json::Kind::BOOL: out += value.Bool() ? "true" : "false"; break;
        case Json::Kind::INTEGER: out += std::to_string(value.Integer()); break;
        case Json::Kind::REAL: out += RealText(value.Number()); break;
        case Json::Kind::TEXT: out += Quoted(value.Text()); break;
        case Json::Kind::LIST:
            writeAll('[', value.Items(), ']', [&](const Json& item) { Write(item, indented, depth + 1, out); });
            break;
        case Json::Kind::MAP:
            writeAll('{', value.Members(), '}', [&](const Json::Member& member) {
                out += Quoted(member.name) + (indented ? ": " : ":");
                Write(member.value, indented, depth + 1, out);
            });
            break;
    }
}

}  // namespace

Json::Json(float value) : kind(Kind::REAL) {
    const std::string digits = ShortestText(value);
    std::from_chars(digits.data(), digits.data() + digits.size(), real);
}

Json Json::List() {
    Json list;
    list.kind = Kind::LIST;
    return list;
}

Json Json::Map() {
    Json map;
    map.kind = Kind::MAP;
    return map;
}

std::optional<Json> Json::Parse(std::string_view source, std::string* problem, std::string_view origin) {
    JsonBuilder builder(origin);
    constexpr bool kWholeText = true, kAllowComments = true;
    if (nlohmann::json::sax_parse(source, &builder, nlohmann::json::input_format_t::json, kWholeText, kAllowComments)) {
        return std::move(builder.result);
    }
    if (problem != nullptr) *problem = builder.problem;
    return std::nullopt;
}

std::string Json::Compact() const {
    std::string out;
    Write(*this, /*indented=*/false, 0, out);
    return out;
}

std::string Json::Indented() const {
    std::string out;
    Write(*this, /*indented=*/true, 0, out);
    return out;
}

const Json* Json::Find(std::string_view name) const {
    for (const Member& member : members) {
        if (member.name == name) return &member.value;
    }
    return nullptr;
}

Json* Json::Find(std::string_view name) { return const_cast<Json*>(std::as_const(*this).Find(name)); }

const Json& Json::operator[](std::string_view name) const {
    static const Json none;
    const Json* found = Find(name);
    return found != nullptr ? *found : none;
}

Json& Json::Add(Json item) { return items.emplace_back(std::move(item)); }

Json& Json::Set(std::string_view name, Json value) {
    if (Json* existing = Find(name)) return *existing = std::move(value);
    members.push_back({std::string(name), std::move(value)});
    return members.back().value;
}

void Json::Remove(std::string_view name) {
    std::erase_if(members, [name](const Member& member) { return member.name == name; });
}

}  // namespace kv
