#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/scene/reader.h"

namespace kv {

// Everything in a data folder, by section and name. The object of a file is listed among the
// templates, under the file's path without its ending.
class Library {
public:
    static constexpr std::string_view kTemplates = "templates";

    // Reads a folder once for the process, since no run changes it. Throws DataError.
    static const Library& Of(const std::string& folder);
    // Lets go of all contents: once a scene stands, little is wanted again, and its file is then parsed anew.
    void Forget() const;
    static inline bool isKept = false;  // then it forgets nothing: the tests load the same scenes over and over

    const Json* Find(std::string_view section, std::string_view name) const;
    const Json& Get(std::string_view section, std::string_view name, const Reader& asking) const;
    std::vector<std::string> Names(std::string_view section) const;

    // The object of a file bears the file's name under this key, and so does all that builds on it: paths end there.
    static constexpr std::string_view kObjectOf = "objectOf";
    static void MarkAsObjectOfItsFile(Json& description);

    // A description with everything that it builds on ("from", "with") worked in.
    static bool BuildsOnAnother(const Json& description);
    Json Expand(std::string_view section, Json description, Reader& reader) const;
    // The same for a template or the object of a file. It is worked out once, and good until Forget.
    const Json& ExpandedTemplate(std::string_view name, Reader& reader) const;
    // The children of an object with this key are left as they are written, until each is asked for.
    static constexpr std::string_view kOnDemand = "onDemand";
    Json ExpandOutline(const Json& description, Reader& reader) const;  // an object without its children

private:
    class Expansion;
    struct File {
        std::filesystem::path path;  // below `top`
        std::string text;            // kept, since somebody may be saving the file while the game runs
    };
    struct Definition {
        const File* file;
        std::optional<Json> content;  // none while it is forgotten
    };
    using Section = std::map<std::string, Definition, std::less<>>;

    explicit Library(const std::string& folder);
    void Read(const File& file) const;
    void Add(std::string_view section, const std::string& name, const File& file, Json content) const;

    std::filesystem::path top;
    std::vector<File> files;
    mutable std::map<std::string, Section, std::less<>> sections;
    mutable std::map<std::string, Json, std::less<>> expandedTemplates;
};

}  // namespace kv
