#pragma once

#include <optional>
#include <string>

namespace localserver {

using Complaint = std::optional<std::string>;  // what is wrong, in words for a person; nothing when all is well

}  // namespace localserver
