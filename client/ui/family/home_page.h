#pragma once

#include "client/ui/framework/widgets.h"

class CGridList;
class FamilyInfo;
struct FamilyMemberInfo;

// The family window's page for members: the family, its members, and the claim to the position of an absent leader.
class FamilyHaveUI : public engine::Node, private CWidgets {
public:
    bool init() override;

    void OnOpenUI();  // all of it again

private:
    const FamilyMemberInfo* MemberAt(int index) const;

    void ReloadWidget(const FamilyInfo& family);
    void ReloadMemberKick(const FamilyInfo& family);
    void ReloadMgr(FamilyInfo& family);
    void ShowTimeLeft(int tag, uint32_t endTime);

    void FillRow(CWidgets& row, int index) const;
    void ShowUserInfo(int index);
    void TouchEvent_Button_Back();
    void TouchEvent_Button_Mgr();

    CGridList* m_members = nullptr;
};
