#pragma once

#include <functional>
#include <string>

namespace gallery {

// A modal question over the running scene. Either button closes it; "Yes" makes the call first.
void Ask(const std::string& question, std::function<void()> yes);
bool CloseQuestion();  // false when none is open

}  // namespace gallery
