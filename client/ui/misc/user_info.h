#pragma once

#include "client/ui/framework/base_layer.h"

class CGameUser;

// The player's own card: head, name, level and family, with the ways to change them. It is kFuncUserInfo.
class CGameUserInfo : public CGameBaseLayer {
public:
    bool init() override;
    void OnPlayerChanged() override;

    void updateName();  // a new name also ends the renaming
    void updataHead();

private:
    bool ShowLevel(const CGameUser& user);
    void ShowFamily(const CGameUser& user);
    void ShowAccountButton();
    void ShowValue(int caption, int value, const std::string& text);

    void ChooseHead();
    void VisitFamily();
};
