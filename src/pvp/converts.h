#pragma once

#include <string>
#include <string_view>

namespace kv {

// The league's ways to write a number or a name.
namespace Converts {

std::string ConvertText(float value);                 // 1250 is "1.2K"; it never rounds up
std::string CountText(int count);                     // in full up to 9999, else as above
std::string GroupedText(int value);                   // "12,345"
std::string_view NameOnBoard(std::string_view name);  // cut to the room there is

}  // namespace Converts

}  // namespace kv
