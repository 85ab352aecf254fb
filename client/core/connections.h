#pragma once

#include <cstdint>

namespace qo_lib {
class Qo_NetClient;
class Qo_NetClientNotify;
class Qo_NetDevice;
}  // namespace qo_lib

qo_lib::Qo_NetDevice* NetDevice();  // null while the foundation library is not running

// A connection that is ready for Connect and reports to the owner; null when there is no device or no socket.
// The device owns it. Store it before Connect, which may call the owner back at once.
qo_lib::Qo_NetClient* OpenConnection(qo_lib::Qo_NetClientNotify& owner);

// Closes and forgets it, if there is one. Also one that has failed must be closed, or its socket stays.
void CloseConnection(qo_lib::Qo_NetClient*& connection, uint32_t lingerMs = 0);
