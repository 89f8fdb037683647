#pragma once

#include <string_view>

namespace kv {

class Object;

// Whether the first name of a path may also be found outside the object that it is read from.
enum class PathReach { BELOW, OUTWARD };

struct PathEnd {
    Object* object = nullptr;  // none: the path leads nowhere
    Object* rival = nullptr;   // another object that one of its names fits as well
};

PathEnd FollowPath(Object& start, std::string_view path, PathReach reach);

}  // namespace kv
