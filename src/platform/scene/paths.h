#pragma once

#include <string_view>

namespace kv {

class Object;

struct PathEnd {
    Object* object = nullptr;  // none: the path leads nowhere
    Object* rival = nullptr;   // another object that one of its names fits as well
};

// The first name is looked for at and below `start`, then outward, but never outside `bounds`.
PathEnd FollowPath(Object& start, std::string_view path, const Object& bounds);

}  // namespace kv
