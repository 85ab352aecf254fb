#include "client/systems/garrison_client.h"

#include <utility>

#include "client/core/game_client.h"
#include "client/core/reactions.h"
#include "client/systems/family_client.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/protocol/family.h"
#include "common/systems/family/family.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"

using qo_lib::QoPacket;

qo_lib::QoEventDefine CEV_GARRISON("Garrison", "");
qo_lib::QoEventDefine CEV_GARRISON_HERO("GarrisonHero", "p");
qo_lib::QoEventDefine EVENT_PVE_BATTLE("in pve battle", "p");
qo_lib::QoEventDefine EVENT_PVE_BABEL("EVENT_PVE_BABEL", "p");
qo_lib::QoEventDefine EVENT_PVE_WORLDBOSS("EVENT_PVE_WORLDBOSS", "p");

namespace {

const RegisterSystemPart<CGarrisonsClt> part(kFamilySystemName);

// Depends on the line-up that the hero joins. The other line-ups can't hire.
const struct {
    EHeroLineUpType lineUp;
    qo_lib::QoEventDefine& event;
} kHiredEvents[] = {
    {kLineUpGeneral, EVENT_PVE_BATTLE}, {kLineUpElite, EVENT_PVE_BATTLE},        {kLineUpExplore, EVENT_PVE_BATTLE},
    {kLineUpTower, EVENT_PVE_BABEL},    {kLineUpWorldBoss, EVENT_PVE_WORLDBOSS},
};

void SetStay(uint32_t heroId, EStayState state) {
    if (CGameNpc* hero = GetUser()->GetHeroes().FindHeroByIndex(heroId)) hero->stayState = state;
}

FamilyGarrisonInfo* FindOwnPlace(uint8_t place) {
    FamilyMemberInfo* self = FindOwnFamilyMember(*GetUser());
    return self && place < self->garrison.size() ? &self->garrison[place] : nullptr;
}

// A fight may have used the waiting hero, and its answer may have been lost with the connection.
const RegisterReactions reactions("garrison", [](CReactions& on) {
    on.Event(EVENT_USER_RECONNECT, [] {
        if (!GetUser() || !GetUser()->family.record) return;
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
    if (!GetUser()) return;
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_family::kSetHero), place, rosterPosition),
                      s2c_family::kHeroSet);
}

void CGarrisonsClt::Send_CallBackHero(uint8_t place) const {
    if (!GetUser()) return;
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_family::kCallBackHero), place),
                      s2c_family::kHeroCalledBack);
}

void CGarrisonsClt::Send_GetHeroInfo(uint64_t memberId, uint32_t heroId) {
    const FamilyGarrisonInfo* place = GetUser() ? FindGarrison(*GetUser(), memberId, heroId) : nullptr;
    if (!place) return;
    if (CGameNpc* hero = place->hero.Get()) return Broadcast(CEV_GARRISON_HERO, hero);
    m_wantedHero = heroId;
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_family::kGetHero), memberId, heroId), s2c_family::kHero);
}

void CGarrisonsClt::Send_GarrisonHero(const SHire& hire, int32_t lineUpKind) const {
    if (!GetUser()) return;
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_family::kHire), hire.memberId, hire.heroId, lineUpKind),
                      s2c_family::kHired);
}

int CGarrisonsClt::RC_SetHero(QoPacket& in) {
    uint8_t code = 0;
    uint8_t place = 0;
    int32_t rosterPosition = 0;
    FamilyGarrisonInfo told;
    in << code;
    if (code == kFamilyOk) in << place << rosterPosition << told;
    if (in.IsError() || !GetUser()) return kUnreadable;
    if (code != kFamilyOk) {
        Broadcast(CEV_FAMILY_ERROR, int{code});
        return kHandled;
    }
    FamilyGarrisonInfo* own = FindOwnPlace(place);
    if (!own) return kHandled;
    told.needFamilyLevel = own->needFamilyLevel;
    told.needVip = own->needVip;
    told.goldRate = own->goldRate;
    told.divideRate = own->divideRate;
    *own = std::move(told);
    SetStay(own->heroId, kStayGarrison);
    Broadcast(CEV_GARRISON);
    return kHandled;
}

int CGarrisonsClt::RC_CallBackHero(QoPacket& in) {
    uint8_t code = 0;
    uint8_t place = 0;
    if ((in << code << place).IsError() || !GetUser()) return kUnreadable;
    if (code != kFamilyOk) {
        Broadcast(CEV_FAMILY_ERROR, int{code});
        return kHandled;
    }
    if (FamilyGarrisonInfo* own = FindOwnPlace(place)) {
        SetStay(own->heroId, kStayFree);
        own->heroId = 0;
        own->hero.Reset();
        Broadcast(CEV_GARRISON);
    }
    return kHandled;
}

int CGarrisonsClt::RC_GetHeroInfo(QoPacket& in) {
    uint8_t code = 0;
    uint64_t memberId = 0;
    uint32_t heroId = 0;
    COwnedNpc hero;
    in << code;
    if (code == kFamilyOk) {
        in << memberId << heroId;
        if (!in.IsError()) hero.Reset(HeroSystem_Shared()->CreateNpcFromMemPacket(in));
        if (!hero.Get()) return kUnreadable;
    }
    if (in.IsError() || !GetUser()) return kUnreadable;
    const bool isWanted = std::exchange(m_wantedHero, 0) == heroId;
    if (code != kFamilyOk) {
        Broadcast(CEV_FAMILY_ERROR, int{code});
        return kHandled;
    }
    FamilyGarrisonInfo* place = FindGarrison(*GetUser(), memberId, heroId);
    if (!place || place->hired) return kHandled;  // a hired one may be fighting
    place->hero = std::move(hero);
    if (isWanted) Broadcast(CEV_GARRISON_HERO, place->hero.Get());
    return kHandled;
}

int CGarrisonsClt::RC_GarrisonHero(QoPacket& in) {
    SHireReply reply;
    COwnedNpc hero;
    if (!reply.Serialize(in)) return kUnreadable;
    if (reply.code == kFamilyOk) {
        hero.Reset(HeroSystem_Shared()->CreateNpcFromMemPacket(in));
        if (!hero.Get()) return kUnreadable;
    }
    if (!GetUser()) return kUnreadable;
    FamilyGarrisonInfo* place = FindGarrison(*GetUser(), reply.memberId, reply.heroId);
    if (reply.code != kFamilyOk) {
        if (place && !place->hired) place->hero.Reset();
        Broadcast(CEV_FAMILY_ERROR, int{reply.code});
        return kHandled;
    }
    if (!place) {
        Broadcast(CEV_FAMILY_ERROR, int{kFamilyNoMember});
        return kHandled;
    }
    place->hero = std::move(hero);
    place->hired = place->waits = true;
    for (const auto& [lineUp, event] : kHiredEvents) {
        if (lineUp == reply.lineUpKind) Broadcast(event, &reply);
    }
    return kHandled;
}
