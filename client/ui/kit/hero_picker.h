#pragma once

#include <string>
#include <vector>

#include "client/ui/framework/base_layer.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/roster_order.h"

class CGameNpc;
class CGridList;

// A dialog with the heads of the player's heroes, in the order of all lists of heroes unless it says otherwise. A tap
// chooses one and closes it.
//
//     class CGuestPicker : public CHeroPicker {
//         bool IsListed(const CGameNpc& hero) const override { return hero.GetLevel() >= kGuestLevel; }
//         void Choose(CGameNpc& hero) override { InviteGuest(hero.GetNpcId()); }
//     };
//
// It opens as the child of a window, or by a function id of its own.
class CHeroPicker : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override { Refresh(); }
    void OnPlayerChanged() override { Refresh(); }

    void Refresh();

protected:
    virtual bool IsListed(const CGameNpc& /*hero*/) const { return true; }
    virtual bool IsBefore(const CGameNpc& a, const CGameNpc& b) const { return ChangePermutation(b, a); }
    virtual bool MayChoose(const CGameNpc& /*hero*/) const { return true; }  // otherwise a tap does nothing
    virtual engine::Ref<CHeroHead> MakeHead(const CGameNpc& hero) const { return CStarLvHead::CreateHead(hero, false); }
    virtual std::string Note(const CGameNpc& /*hero*/) const { return {}; }  // below the head; none for an empty one
    virtual void Choose(CGameNpc& hero) = 0;

private:
    void FillCell(CWidgets& cell, int index) const;

    std::vector<uint32_t> m_npcIds;
    CGridList* m_grid = nullptr;
};
