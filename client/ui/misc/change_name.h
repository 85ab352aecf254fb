#pragma once

#include "client/ui/framework/base_layer.h"

// Asks for a new name. It stays until the player cancels, or until its parent hears that the name has changed.
class CGameChangeName : public CGameBaseLayer {
public:
    bool init() override;

private:
    void ProposeName();
    void OnSendChageName();
    void Cancel();
};
