#include "platform/scene/library.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

namespace kv {
namespace {

namespace fs = std::filesystem;

constexpr std::array kSections{"colors", "curves",  "gradients", "templates", "materials", "meshes",
                               "skies",  "sprites", "sounds",    "animators", "remote"};
constexpr int kLongestChainOfTemplates = 48;

void RefuseRepeatedKeys(const Json& value, Reader& reader) {
    for (const auto& [name, member] : value.Members()) {
        const Reader::Within within(reader, name);
        reader.Require(value.Find(name) == &member, "stands twice");
        RefuseRepeatedKeys(member, reader);
    }
    for (const Json& item : value.Items()) RefuseRepeatedKeys(item, reader);
}

Json ParseFile(const fs::path& path, const std::string& shownAs) {
    std::ostringstream text;
    text << std::ifstream(path).rdbuf();
    std::string problem;
    std::optional<Json> content = Json::Parse(text.view(), &problem, shownAs);
    Reader reader(nullptr, shownAs);
    reader.Require(content.has_value(), problem);
    reader.Require(content->IsMap(), "expected sections in { }");
    RefuseRepeatedKeys(*content, reader);
    return std::move(*content);
}

void Merge(Json& base, Json over) {
    if (!base.IsMap() || !over.IsMap()) {
        base = std::move(over);
        return;
    }
    for (auto& [name, value] : over.Members()) {
        if (Json* existing = base.Find(name))
            Merge(*existing, std::move(value));
        else
            base.Set(name, std::move(value));
    }
}

Json Take(Json& map, std::string_view name) {
    Json* member = map.Find(name);
    Json taken = member != nullptr ? std::move(*member) : Json{};
    map.Remove(name);
    return taken;
}

Json WithoutChildren(const Json& description) {
    Json outline = Json::Map();
    for (const auto& [name, value] : description.Members()) {
        if (name != "children") outline.Set(name, value);
    }
    return outline;
}

// Works templates into one description.
class Expansion {
public:
    Expansion(const Library& data, std::string_view sectionName, Reader& reading, int depthSoFar)
        : library(data), section(sectionName), reader(reading), depth(depthSoFar) {}

    Json Of(Json description) {
        Json result = WithBases(std::move(description), Json::Map());
        for (const auto& [name, value] : given) {
            const Reader::Within within(reader, "with", &value);
            if (!used.contains(name)) reader.Fail("nothing uses \"$" + name + "\"");
        }
        return result;
    }

    Json OutlineOf(const Json& description) {
        outlineOnly = true;
        return WithBases(WithoutChildren(description), Json::Map());
    }

private:
    Json WithBases(Json description, const Json& outerValues) {
        reader.Require(++depth < kLongestChainOfTemplates, "a template builds on itself");
        Json values = Take(description, "with");
        reader.Require(values.IsNone() || values.IsMap(), R"("with" gives values by name in { })");
        given.insert(given.end(), values.Members().begin(), values.Members().end());
        Merge(values, outerValues);
        Substitute(description, values);
        const bool buildsOnAnother = description.Find("from") != nullptr;
        Json from = Take(description, "from");
        if (section == Library::kTemplates) ExpandChildren(description);
        if (!buildsOnAnother) return description;

        const Reader::Within within(reader, "from", &from);
        Json result;
        for (const Json& base : from.IsList() ? from.Items() : std::vector<Json>(1, from)) {
            reader.Require(base.IsText(), "expected the name of a template");
            const Json& written = library.Get(section, base.Text(), reader);
            Merge(result, WithBases(outlineOnly ? WithoutChildren(written) : written, values));
        }
        if (!description.Members().empty()) Merge(result, std::move(description));
        return result;
    }

    void ExpandChildren(Json& description) {
        Json* children = description.Find("children");
        if (children == nullptr || description.Find(Library::kOnDemand) != nullptr) return;
        for (auto& [name, child] : children->Members()) {
            const Reader::Within within(reader, name, &child);
            child = Expansion(library, section, reader, depth).Of(std::move(child));
        }
    }

    // "$paint" becomes the value of that name; "$paint*2" keeps its ending. So do keys.
    void Substitute(Json& value, const Json& values) {
        if (values.Members().empty()) return;
        for (Json& item : value.Items()) Substitute(item, values);
        SubstituteInMembers(value, values);
        const std::string& text = value.Text();
        if (!text.starts_with('$')) return;
        const std::size_t end = std::min(text.find_first_of("* /#"), text.size());
        const std::string name = text.substr(1, end - 1);
        const Json* replacement = values.Find(name);
        if (replacement == nullptr) return;
        used.insert(name);
        value = end == text.size() ? *replacement : Json(replacement->Text() + text.substr(end));
    }

    // Within a description that has a "with" of its own, those names are its own.
    void SubstituteInMembers(Json& map, const Json& values) {
        std::optional<Json> unshadowed;
        if (const Json* own = map.Find("with")) {
            unshadowed = values;
            for (const Json::Member& member : own->Members()) unshadowed->Remove(member.name);
        }
        for (Json::Member& member : map.Members()) {
            const Json& visible = unshadowed && member.name != "with" ? *unshadowed : values;
            Substitute(member.value, visible);
            if (!member.name.starts_with('$')) continue;
            Json key(member.name);
            Substitute(key, visible);
            member.name = key.Text();
        }
    }

    const Library& library;
    std::string_view section;
    Reader& reader;
    int depth;
    bool outlineOnly = false;
    std::vector<Json::Member> given;  // by the description and by all that it builds on
    std::set<std::string> used;
};

}  // namespace

const Library& Library::Of(const std::string& folder) {
    static std::map<std::string, Library> libraries;
    auto known = libraries.find(folder);
    if (known == libraries.end()) known = libraries.emplace(folder, Library(folder)).first;
    return known->second;
}

Library::Library(const std::string& folder) {
    const fs::path top = folder.empty() ? fs::read_symlink("/proc/self/exe").parent_path() / "data" : fs::path(folder);
    if (!fs::is_directory(top)) throw DataError("there is no data folder at " + top.string());
    std::vector<fs::path> files(fs::recursive_directory_iterator(top), fs::recursive_directory_iterator{});
    std::ranges::sort(files);
    for (const fs::path& path : files) {
        fs::path relative = path.lexically_relative(top);
        if (path.extension() == ".json") {
            Json content = ParseFile(path, "data/" + relative.string());
            AddFile(relative.replace_extension().string(), std::move(content));
        } else if (path.extension() == ".svg") {
            Json sprite = Json::Map();
            sprite.Set("file", path.string());
            Add("sprites", path.stem().string(), *Json::Parse(sprite.Compact(), nullptr, "data/" + relative.string()));
        }
    }
}

void Library::AddFile(const std::string& name, Json content) {
    for (auto& [section, entries] : content.Members()) {
        if (section == "object") {
            MarkAsObjectOfItsFile(entries);
            Add(kTemplates, name, std::move(entries));
            continue;
        }
        Reader reader(nullptr, content.Origin());
        const Reader::Within within(reader, section);
        reader.Require(std::ranges::find(kSections, section) != kSections.end(), "there is no such section");
        reader.Require(entries.IsMap(), "expected entries by name in { }");
        for (auto& [entryName, definition] : entries.Members()) Add(section, entryName, std::move(definition));
    }
}

void Library::Add(std::string_view section, const std::string& name, Json definition) {
    if (const Json* earlier = Find(section, name)) {
        Reader(nullptr, definition.Origin())
            .Fail("\"" + name + "\" already stands among the " + std::string(section) + " in " +
                  std::string(earlier->Origin()));
    }
    sections[std::string(section)].emplace(name, std::move(definition));
}

const Json* Library::Find(std::string_view section, std::string_view name) const {
    const auto entries = sections.find(section);
    if (entries == sections.end()) return nullptr;
    const auto entry = entries->second.find(name);
    return entry != entries->second.end() ? &entry->second : nullptr;
}

const Json& Library::Get(std::string_view section, std::string_view name, const Reader& asking) const {
    const Json* found = Find(section, name);
    if (found == nullptr) asking.Fail("there is no \"" + std::string(name) + "\" among the " + std::string(section));
    return *found;
}

std::vector<std::string> Library::Names(std::string_view section) const {
    std::vector<std::string> names;
    if (const auto entries = sections.find(section); entries != sections.end()) {
        for (const auto& [name, definition] : entries->second) names.push_back(name);
    }
    return names;
}

void Library::MarkAsObjectOfItsFile(Json& description) {
    if (description.IsMap()) description.Set(kObjectOf, Json::Map()).Set(description.Origin(), true);
}

bool Library::BuildsOnAnother(const Json& description) {
    return description.Find("from") != nullptr || description.Find("with") != nullptr;
}

Json Library::Expand(std::string_view section, Json description, Reader& reader) const {
    return Expansion(*this, section, reader, 0).Of(std::move(description));
}

Json Library::ExpandOutline(const Json& description, Reader& reader) const {
    return Expansion(*this, kTemplates, reader, 0).OutlineOf(description);
}

const Json& Library::ExpandedTemplate(std::string_view name, Reader& reader) const {
    if (const auto known = expandedTemplates.find(name); known != expandedTemplates.end()) return known->second;
    return expandedTemplates.emplace(name, Expand(kTemplates, Get(kTemplates, name, reader), reader)).first->second;
}

}  // namespace kv
