/*
 * Handles the heroes that family members leave for one another: requests go out by place or by
 * member and hero id, and the answers are written into the garrison entries of the family record.
 * The hero copy in an entry works as a cache: looking at a hero fills it, a refused hire empties
 * it, and a successful hire replaces it and shuts out later looks. Refusals by the server are
 * passed on as CEV_FAMILY_ERROR.
 */
#include "client/systems/garrison_client.h"

#include <utility>

#include "client/core/reactions.h"
#include "client/core/requests.h"
#include "client/systems/family_client.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/family/family.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"

qo_lib::QoEventDefine CEV_GARRISON("Garrison", "");
qo_lib::QoEventDefine CEV_GARRISON_HERO("GarrisonHero", "p");
qo_lib::QoEventDefine EVENT_PVE_BATTLE("in pve battle", "p");
qo_lib::QoEventDefine EVENT_PVE_BABEL("EVENT_PVE_BABEL", "p");
qo_lib::QoEventDefine EVENT_PVE_WORLDBOSS("EVENT_PVE_WORLDBOSS", "p");

namespace {

const RegisterSystemPart<CGarrisonsClt> part(kFamilySystemName);

// Every kind other than the tower and the world boss gets EVENT_PVE_BATTLE, so a new line-up kind
// lands there unless it is given a branch.
qo_lib::QoEventDefine& HiredEventFor(int32_t lineUpKind) {
    return lineUpKind == kLineUpTower       ? EVENT_PVE_BABEL
           : lineUpKind == kLineUpWorldBoss ? EVENT_PVE_WORLDBOSS
                                            : EVENT_PVE_BATTLE;
}

// Call this only while a user exists. An id that is not in the roster changes nothing.
void SetStay(uint32_t heroId, EStayState state) {
    if (CGameNpc* hero = GetUser()->GetHeroes().FindHeroByIndex(heroId)) hero->stayState = state;
}

// The place number comes from a message, hence the bounds check: with three places, 0 to 2 give an
// entry and 3 gives null. The pointer leads into the family record, so changes through it are
// changes to the player's own copy.
FamilyGarrisonInfo* FindOwnPlace(uint8_t place) {
    FamilyMemberInfo* self = FindOwnFamilyMember(*GetUser());
    return self && place < self->garrison.size() ? &self->garrison[place] : nullptr;
}

// A fight may have used the waiting hero, and its answer may have been lost with the connection. The server then tells
// again what the hero costs.
const RegisterReactions reactions("garrison", [](CReactions& on) {
    on.Event(EVENT_USER_RECONNECT, [] {
        if (!GetUser() || !GetUser()->family.record) return;
        // Only waits is cleared. The hired flag stays, so RC_GetHeroInfo still leaves these heroes
        // alone.
        for (const FamilyInfo::Member& member : GetUser()->family.record->members) {
            for (FamilyGarrisonInfo& place : member->garrison) place.waits = false;
        }
    });
});

}  // namespace

CGarrisonsClt* Garrisons() {
    return part.Find();
}

void CGarrisonsClt::RegisterCmds(CCmdChannel& channel) {
    using Self = CGarrisonsClt;
    using namespace s2c_family;
    static const Command<Self> kCommands[] = {
        {kHeroSet, &Self::RC_SetHero, "s2c_family_set_hero_back"},
        {kHeroCalledBack, &Self::RC_CallBackHero, "s2c_family_callback_hero_back"},
        {kHero, &Self::RC_GetHeroInfo, "s2c_family_get_hero_info_back"},
        {kHired, &Self::RC_GarrisonHero, "s2c_family_garrison_hero_back"},
    };
    channel.AddCmds(this, kCommands);
}

void CGarrisonsClt::Send_SetHero(uint8_t place, int32_t rosterPosition) const {
    Ask(c2s_family::kSetHero, place, rosterPosition);
}

void CGarrisonsClt::Send_CallBackHero(uint8_t place) const {
    Ask(c2s_family::kCallBackHero, place);
}

void CGarrisonsClt::Send_GetHeroInfo(uint64_t memberId, uint32_t heroId) {
    const FamilyGarrisonInfo* place = GetUser() ? FindGarrison(*GetUser(), memberId, heroId) : nullptr;
    if (!place) return;
    if (CGameNpc* hero = place->hero.Get()) return Broadcast(CEV_GARRISON_HERO, hero);
    // Set before the request goes out, so that RC_GetHeroInfo can tell an answer the player is
    // waiting for from one that only refreshes the entry.
    m_wantedHero = heroId;
    Ask(c2s_family::kGetHero, memberId, heroId);
}

void CGarrisonsClt::Send_GarrisonHero(const SHire& hire, EHeroLineUpType lineUpKind) const {
    Ask(c2s_family::kHire, hire.memberId, hire.heroId, lineUpKind);
}

void CGarrisonsClt::RC_SetHero(CGameUser&, Result<EFamilyError, SGarrisonChange> change) {
    if (change.code != kFamilyOk) return Broadcast(CEV_FAMILY_ERROR, int{change.code});
    FamilyGarrisonInfo* own = FindOwnPlace(change.value.place);
    if (!own) return;
    FamilyGarrisonInfo& told = change.value.hero.told;
    // The move below replaces the whole entry, so the requirements and rates of the place are
    // first carried over from the local one. Without these four lines the values in the message
    // would overwrite them.
    told.needFamilyLevel = own->needFamilyLevel;
    told.needVip = own->needVip;
    told.goldRate = own->goldRate;
    told.divideRate = own->divideRate;
    *own = std::move(told);
    // Runs after the move, because only then does own->heroId name the new hero.
    SetStay(own->heroId, kStayGarrison);
    Broadcast(CEV_GARRISON);
}

void CGarrisonsClt::RC_CallBackHero(CGameUser&, EFamilyError code, uint8_t place) {
    if (code != kFamilyOk) return Broadcast(CEV_FAMILY_ERROR, int{code});
    if (FamilyGarrisonInfo* own = FindOwnPlace(place)) {
        // The roster hero is set free before heroId is cleared; in the other order the lookup
        // would search for hero 0.
        SetStay(own->heroId, kStayFree);
        own->heroId = 0;
        own->hero.Reset();
        Broadcast(CEV_GARRISON);
    }
}

void CGarrisonsClt::RC_GetHeroInfo(CGameUser& user, Result<EFamilyError, SGarrisonHero> told) {
    // The wish is read and cleared in one step, ahead of the error check, so a refused look leaves
    // no old id behind to match a later answer.
    const bool isWanted = std::exchange(m_wantedHero, 0) == told.value.heroId;
    if (told.code != kFamilyOk) return Broadcast(CEV_FAMILY_ERROR, int{told.code});
    FamilyGarrisonInfo* place = FindGarrison(user, told.value.memberId, told.value.heroId);
    if (!place || place->hired) return;  // a hired one may be fighting
    place->hero = std::move(told.value.hero.copy);
    if (isWanted) Broadcast(CEV_GARRISON_HERO, place->hero.Get());
}

void CGarrisonsClt::RC_GarrisonHero(CGameUser& user, SHiredHero hired) {
    const SHireReply& reply = hired.reply;
    FamilyGarrisonInfo* place = FindGarrison(user, reply.memberId, reply.heroId);
    if (reply.code != kFamilyOk) {
        // Dropping the copy makes the next look ask the server again, since Send_GetHeroInfo sends
        // a request only when the entry has none. A hero already hired keeps its copy.
        if (place && !place->hired) place->hero.Reset();
        return Broadcast(CEV_FAMILY_ERROR, int{reply.code});
    }
    if (!place) return Broadcast(CEV_FAMILY_ERROR, int{kFamilyNoMember});
    place->hero = std::move(hired.hero.copy);
    place->hired = place->waits = true;
    // The entry is complete before listeners hear of it. The pointer leads into a by-value
    // parameter and ends with this handler, so a listener must copy what it wants to keep.
    Broadcast(HiredEventFor(reply.lineUpKind), &reply);
}
