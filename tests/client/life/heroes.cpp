// Everything that makes the heroes stronger, as soon as the player can pay for it.

#include "client/systems/hero_client.h"
#include "client/systems/item_client.h"
#include "common/battle/skill/skill_container.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "tests/client/life/life.h"

namespace {

// Does it for each hero of the team, again and again, while it succeeds.
template <class Deed>
bool ForTheTeam(Deed deed) {
    // The limit holds for the whole team, because done isn't set back between heroes: after 150
    // deeds for the first, 50 remain for all the others.
    constexpr int kMost = 200;
    int done = 0;
    // The team is chosen once, before the first deed, so heroes who grow stronger on the way don't
    // change the order.
    for (const int32_t slot : Life::BestTeam()) {
        while (done < kMost && slot != kNoHero && deed(slot, *Life::User().GetHeroes().GetHero(slot))) ++done;
    }
    return done > 0;
}

// Summons the first hero that OnCallHero accepts and then stops. Further heroes come with the next
// calls of the chore.
bool Summon(Life& life) {
    for (const SCallHero* call : HeroSystem()->AllCallHeroes()) {
        if (HeroSystem()->OnCallHero(call->id)) {
            life.Note("heroes summoned");
            return life.Answered();
        }
    }
    return false;
}

// The plan is made anew before each request, since the last one has changed what the hero wears.
// An empty plan or one that is too expensive ends the turn of this hero.
bool Equip(Life& life) {
    return ForTheTeam([&](int slot, CGameNpc&) {
        std::map<int, SKeyEquip> plan;
        bool isAffordable = false;
        ItemSystem()->GetOneKeyEquip(&Life::User(), slot, plan, nullptr, &isAffordable);
        return !plan.empty() && isAffordable && ItemSystem()->SendKeyEquip(slot) && life.Answered();
    });
}

bool Advance(Life& life) {
    return ForTheTeam([&](int slot, CGameNpc& hero) {
        if (HeroSystem()->CheckCanAdvanced(&Life::User(), &hero) != kAdvanceOk) return false;
        return HeroSystem()->OnHeroAdvanced(slot) && life.Answered();
    });
}

bool AddStars(Life& life) {
    return ForTheTeam([&](int slot, CGameNpc& hero) {
        if (HeroSystem()->CheckCanEvolution(&Life::User(), &hero) != kEvolutionOk) return false;
        life.Note("stars");
        return HeroSystem()->OnHeroEvolution(slot) && life.Answered();
    });
}

bool TrainSkills(Life& life) {
    return ForTheTeam([&](int slot, CGameNpc& hero) {
        // Every call starts at color 0 again. So the first skill that can be raised is raised
        // until it is refused, and only then does the next color get its turn.
        for (int color = 0; color < kColorCount; ++color) {
            const CSkillInstance* skill = hero.Skills().GetColorSkill(color);
            if (skill && HeroSystem()->OnAddSkillLevel(slot, skill->id)) return life.Answered();
        }
        return false;
    });
}

// Each piece goes to the hero who needs it most.
bool Feed(Life& life) {
    bool hasFed = false;
    for (const uint32_t potion : {2004u, 2003u, 2002u, 2001u}) {
        // The count is read once for each kind and then counted down, one potion per request.
        for (int left = Life::User().GetBags().GetItemCount(potion); left > 0; --left) {
            CGameNpc* last = nullptr;
            for (const int32_t slot : Life::BestTeam()) {
                CGameNpc* hero = slot == kNoHero ? nullptr : Life::User().GetHeroes().GetHero(slot);
                // The lowest level wins, and a tie goes to the hero further in front: of the
                // levels 30, 28 and 28 the second is fed. The choice is made again for each
                // potion, because the last one may have changed the order.
                if (hero && (!last || hero->GetLevel() < last->GetLevel())) last = hero;
            }
            // When even the lowest hero has reached the player's level, the whole team has, so the
            // other kinds of potion aren't tried either.
            if (!last || last->GetLevel() >= Life::User().GetLevel()) return hasFed;
            if (!ItemSystem()->SendUseExpItem(potion, {{last->GetNpcId(), 1}})) return hasFed;
            hasFed = life.Answered();
        }
    }
    return hasFed;
}

const RegisterChores chores({
    {"a hero is summoned", kFuncHeroes, SChore::kAgain, Summon},
    {"heroes are dressed", kFuncHeroes, SChore::kAgain, Equip},
    {"heroes advance", kFuncHeroes, SChore::kAgain, Advance},
    {"heroes win stars", kFuncHeroes, SChore::kAgain, AddStars},
    {"skills are trained", kFuncHeroes, SChore::kAgain, TrainSkills},
    {"potions of experience", kFuncBag, SChore::kAgain, Feed},
});

}  // namespace
