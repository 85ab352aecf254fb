#pragma once

#include "client/ui/framework/base_layer.h"

class FamilyHaveUI;
class FamilyManagerUI;
class FamilyNotHaveUI;
struct FamilyBase;

// The family's window: a frame around the one page that fits the player, and the management that lies over it. Messages
// from the server open and close both, see family_window.cpp.
class CGameFamilyOpenUI : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override;

    // Created when they are first needed. Null only for a damaged layout.
    FamilyNotHaveUI* GetNotHave();  // for a player without a family
    FamilyHaveUI* GetHave();        // for a member
    FamilyManagerUI* GetManager();  // for the leader and the elders

    void ShowPage();  // again, for the player's current situation
    void ShowFound(const FamilyBase& family);
    void AskForApplications();
    void ShowApplications();

    static void ShowError(int code);  // an EFamilyError; also without a window

private:
    template <class Page>
    Page* GetPage(int tag);

    bool m_opensManagement = false;  // when the applications have come
};
