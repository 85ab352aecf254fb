/*
 * Looks up the "net" device afresh on each call, keeping no pointer.
 */
#include "client/core/server_address.h"

#include "qo_lib/net.h"

qo_lib::Qo_NetDevice* NetDevice() {
    return static_cast<qo_lib::Qo_NetDevice*>(qo_lib::QoBase::Instance().GetEnginePtr("net"));
}
