#pragma once

#include <vector>

#include "localserver/local_servers.h"
#include "qo_lib/socket.h"

namespace localserver {

// Free ports for the local servers that stay reserved while a server is down. Otherwise a test or tour that runs at the
// same time could take the port, and answer in the server's place or keep it from coming back.
class ReservedPorts : public Ports {
public:
    ReservedPorts() {
        for (uint16_t* port : {&list, &login, &firstGame, &secondGame, &chat, &update}) *port = Reserve();
    }
    ~ReservedPorts() {
        for (const int socket : m_sockets) qo_lib::QoCloseSocket(socket);
    }
    ReservedPorts(const ReservedPorts&) = delete;

private:
    // A socket that is bound but doesn't listen only shares its port with programs that ask for it by number.
    uint16_t Reserve() {
        const int socket = m_sockets.emplace_back(qo_lib::QoBindClient(kHost, 0));
        qo_lib::QoSocketAddress address;
        if (!qo_lib::QoReuseAddr(socket) || !qo_lib::QoGetLocalAddress(socket, address)) return 0;
        return static_cast<uint16_t>(address.port);
    }

    std::vector<int> m_sockets;
};

}  // namespace localserver
