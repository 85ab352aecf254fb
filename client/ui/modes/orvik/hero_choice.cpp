// The choice of the hero for the team's room.

#include "client/systems/orvik_client.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/hero_picker.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"

namespace {

// Lists the heroes that have reached the arena's entry level, in the order that change_hero_sort
// gives.
class CGameOrvikChangeHeroUI : public CHeroPicker {
    bool IsListed(const CGameNpc& hero) const override { return hero.GetLevel() >= CGsOrvikMgr::GetEnterWaitLevel(); }
    bool IsBefore(const CGameNpc& a, const CGameNpc& b) const override { return change_hero_sort(a, b); }
    void Choose(CGameNpc& hero) override {
        int slot = 0;
        // The message to the servers names a hero by its slot among the user's heroes, not by its
        // object id, so the slot is looked up first.
        GetUser()->GetHeroes().FindHero(hero.GetObjId(), &slot);
        OrvikSystem()->Send_ChangeHero(slot);
    }
};

const RegisterWindow<CGameOrvikChangeHeroUI> window(kFuncOrvikHeroes);

}  // namespace
