#pragma once

#include <string>
#include <vector>

#include "client/ui/framework/tabs.h"
#include "client/ui/framework/widgets.h"
#include "common/systems/family/family.h"

class CGridList;

// The family window's page for a player without a family, who can join one, found one, or search for one by its id.
class FamilyNotHaveUI : public engine::Node, private CWidgets {
public:
    bool init() override;

    void OnOpenUI();                           // the list of families has changed; the chosen tab stays
    void ShowFound(const FamilyBase& family);  // the only one shown until the player taps a tab
    void SetNewEmblem(const std::string& emblem);

private:
    void ShowTab(int panel);
    void ShowFamilies(std::vector<FamilyBase> families);
    void FillRow(CWidgets& row, int index) const;
    void TouchEvent_Button_Create_Create();

    CTabs m_tabs;
    CGridList* m_list = nullptr;
    std::vector<FamilyBase> m_families;  // on the list
    bool m_showsFound = false;           // nothing else is on the list
    std::string m_emblem;
};
