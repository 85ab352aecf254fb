#pragma once

#include "client/ui/framework/base_layer.h"

// The player's own card: head, name, level and family, with the ways to change them. It is kFuncUserInfo.
class CGameUserInfo : public CGameBaseLayer {
public:
    bool init() override;

    void updateName();  // also ends a renaming
    void updataHead();

private:
    bool ShowLevel();
    void ShowFamily();
    void OfferAccountButton();
};
