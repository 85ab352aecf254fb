#pragma once

#include "common/protocol/login_server.h"

namespace qo_lib {
class Qo_NetDevice;
}

qo_lib::Qo_NetDevice* NetDevice();  // makes connections; null while the foundation library is not running
