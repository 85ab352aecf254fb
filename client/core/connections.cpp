/*
 * Opens and closes network connections on the library's "net" device, so that a caller never keeps
 * a pointer to a connection that failed to initialise or was closed.
 */
#include "client/core/connections.h"

#include <utility>

#include "qo_lib/net.h"

using qo_lib::Qo_NetClient;

qo_lib::Qo_NetDevice* NetDevice() {
    return static_cast<qo_lib::Qo_NetDevice*>(qo_lib::QoBase::Instance().GetEnginePtr("net"));
}

Qo_NetClient* OpenConnection(qo_lib::Qo_NetClientNotify& owner) {
    Qo_NetClient* connection = NetDevice() ? NetDevice()->CreateClient() : nullptr;
    if (connection && !connection->Init("localhost", 0, &owner)) CloseConnection(connection);
    return connection;
}

void CloseConnection(Qo_NetClient*& connection, uint32_t lingerMs) {
    // The caller's pointer is null before Close runs, so code reached from Close can't use the
    // connection again.
    if (connection) std::exchange(connection, nullptr)->Close(lingerMs);
}
