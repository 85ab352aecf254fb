#pragma once

#include "client/ui/framework/base_layer.h"
#include "client/ui/framework/tabs.h"

class CGridList;
class FamilyInfo;
struct FamilyMemberInfo;

// The tools of the leader and the elders: the members with the actions that the player's position allows, the requests
// to join, and the family's emblem, motto and name.
class FamilyManagerUI : public CGameBaseLayer {
public:
    FamilyManagerUI() : CGameBaseLayer(150) {}
    bool init() override;

    void OnOpenUI();  // all of it again

private:
    void ShowPanel(int tag);
    void AskForApplications() const;
    void FillMember(CWidgets& row, int index) const;
    void ShowLeadersActions(CWidgets& row, const FamilyMemberInfo& member, const FamilyInfo& family) const;
    void ShowEldersActions(CWidgets& row, const FamilyMemberInfo& member, FamilyInfo& family) const;
    void AskToKick(uint64_t id) const;
    void AskToChangeJob(uint64_t id) const;
    void FillApplication(CWidgets& row, int index) const;

    CTabs m_tabs;
    CGridList* m_members = nullptr;
    CGridList* m_applications = nullptr;
    std::vector<uint64_t> m_memberIds;  // of the rows
};

// Asks whether the player claims the leader's position. Does nothing while the leader is active.
void AskToDeposeLeader(engine::Node* parent);
