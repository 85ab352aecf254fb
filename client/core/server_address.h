#pragma once

#include <cstdint>
#include <string>

namespace qo_lib {
class Qo_NetDevice;
}

struct SServerAddress {
    std::string host;
    uint16_t port = 0;
};

qo_lib::Qo_NetDevice* NetDevice();  // makes connections; null while the foundation library is not running
