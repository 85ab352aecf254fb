#pragma once

#include <functional>
#include <string>

#include "client/ui/framework/base_layer.h"

// Where a new player types his name, or has one proposed. From an OK that has sent a request it is locked.
class CGameCreateRole : public CGameBaseLayer {
public:
    using OkCall = std::function<bool(const std::string& name)>;  // true when it has sent the request

    CGameCreateRole() : CGameBaseLayer(0) {}
    bool init() override;

    void setTouchOkCall(OkCall call) { m_onOk = std::move(call); }
    void Unlock() { m_ready = true; }

private:
    void ProposeName();
    void Submit();

    OkCall m_onOk;
    bool m_ready = true;
};
