#pragma once

#include <memory>
#include <vector>

#include "qo_lib/net_client.h"

namespace qo_lib {

// The connections of one holder, from their creation to their deletion.
//
// Every callback may add and close connections while the set loops over them. Only DeleteOld
// removes any, and it calls nobody.
class Qo_NetClientSet {
public:
    Qo_NetClient* Add(std::unique_ptr<Qo_NetClient> connection);
    bool Contains(const Qo_NetClient* connection) const;
    bool AwaitsSeed() const;

    void Tick();
    void EndClosed();
    void EndAll();  // reports every connection that still has an owner, and closes its socket
    void DeleteOld();
    void Clear() { m_connections.clear(); }

private:
    void ForEach(void (Qo_NetClient::*step)());

    std::vector<std::unique_ptr<Qo_NetClient>> m_connections;
};

}  // namespace qo_lib
