// The heroes that members leave in their family's garrison, and the players who hire them.

#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/family/family_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "localserver/game/family.h"
#include "localserver/game/hires.h"

namespace localserver {
namespace {

// Hire refuses every other kind of line-up.
constexpr int32_t kKindsWithHires[] = {kLineUpGeneral, kLineUpElite, kLineUpTower, kLineUpExplore, kLineUpWorldBoss};

// A member's place holds an NPC made from a hero, with its price and the number of hires. SetHero
// and CallBackHero fill and empty the player's own places, while GetHero and Hire find those of
// others through FindHero. What is hired is handed to Hires as a separate copy.
class Garrison : public Feature {
    bool Start() override {
        Serve(c2s_family::kSetHero, &Garrison::SetHero);
        Serve(c2s_family::kCallBackHero, &Garrison::CallBackHero);
        Serve(c2s_family::kGetHero, &Garrison::GetHero);
        Serve(c2s_family::kHire, &Garrison::Hire);
        return true;
    }

    Reply SetHero(Player& player, uint8_t place, int32_t rosterPosition) {
        CGameUser& user = *player.user;
        // This must pass first: the lines below use the member, the place as an index and the hero
        // without checking them again.
        const int error = FamilySystem_Shared()->CheckSetHero(user, place, rosterPosition);
        if (error != kFamilyOk) return Reply(s2c_family::kHeroSet, static_cast<EFamilyError>(error));

        FamilyGarrisonInfo& slot = FindOwnFamilyMember(user)->garrison[place];
        CGameNpc* hero = user.GetHeroes().GetHero(rosterPosition);
        // The place gets an NPC made from the hero, and the roster isn't changed here.
        slot.hero.Reset(HeroSystem_Shared()->CreateNpcFromExist(hero));
        slot.SetData();
        MarkGarrison(user);
        user.family.record->ReloadMemberPak();
        Count(player, Deed::kGarrison, 0, 1);
        Broadcast(EV_FamilySendGarrison, &user);
        return Reply(s2c_family::kHeroSet,
                     Result<EFamilyError, SGarrisonChange>{kFamilyOk, {place, rosterPosition, Sent(slot)}});
    }

    Reply CallBackHero(Player& player, uint8_t place) {
        CGameUser& user = *player.user;
        const EFamilyError error = FamilySystem_Shared()->CheckCallBackHero(user, place);
        if (error) return Reply(s2c_family::kHeroCalledBack, error, place);

        FamilyGarrisonInfo& slot = FindOwnFamilyMember(user)->garrison[place];
        // The gold is worked out while the hero is still in its place, so this has to come before
        // the place is emptied.
        if (const int32_t gold = slot.GetGarrisonMoney(); gold > 0) (void)Grant(player, {{kRewardGold, gold}});
        slot.hero.Reset();
        slot.SetData();
        MarkGarrison(user);
        user.family.record->ReloadMemberPak();
        return Reply(s2c_family::kHeroCalledBack, kFamilyOk, place);
    }

    // On kFamilyOk the slot is set and holds a hero, so callers may use both without a check.
    // After any error it must not be used: it may be null, or still be what the caller passed in.
    static EFamilyError FindHero(const Player& player, uint64_t memberId, uint32_t heroId, FamilyGarrisonInfo*& slot) {
        const FamilyInfo* family = player.user->family.record.get();
        if (!family) return kFamilyNotFound;
        if (!family->FindMember(memberId)) return kFamilyNoMember;
        slot = FindGarrison(*player.user, memberId, heroId);
        return slot && slot->hero.Get() ? kFamilyOk : kFamilyPlaceEmpty;
    }

    Reply GetHero(Player& player, uint64_t memberId, uint32_t heroId) {
        FamilyGarrisonInfo* slot = nullptr;
        if (const EFamilyError error = FindHero(player, memberId, heroId, slot)) return Reply(s2c_family::kHero, error);
        return Reply(s2c_family::kHero,
                     Result<EFamilyError, SGarrisonHero>{kFamilyOk, {memberId, heroId, SSentHero(*slot->hero.Get())}});
    }

    // A hero that has been paid for and hasn't fought yet is sent again for nothing.
    Reply Hire(Player& player, uint64_t memberId, uint32_t heroId, EHeroLineUpType lineUpKind) {
        SHireReply reply{kFamilyOk, memberId, lineUpKind, heroId};
        FamilyGarrisonInfo* slot = nullptr;
        // The checks that follow overwrite this code, so the last one that fails is the one
        // reported. For a player's own hero and a kind without hires, that is kFamilyNotAllowed.
        reply.code = FindHero(player, memberId, heroId, slot);
        // Members can't hire their own heroes.
        if (memberId == player.roleId) reply.code = kFamilyNoMember;
        const auto isKind = [lineUpKind](int32_t kind) { return kind == lineUpKind; };
        if (std::none_of(std::begin(kKindsWithHires), std::end(kKindsWithHires), isKind)) {
            reply.code = kFamilyNotAllowed;
        }
        // Past this line the slot is known to hold a hero. The refusal carries an empty one in its
        // place.
        if (reply.code != kFamilyOk) return Reply(s2c_family::kHired, SHiredHero{reply, {}});

        Hires& hires = GetRealm().features.Get<Hires>();
        // Only when there is nothing to renew does the player pay and the hire count for the
        // owner.
        if (!hires.Renew(player.roleId, memberId, heroId, lineUpKind)) {
            // Checked before anything is changed, so a player who can't pay leaves the count and
            // the hires as they were.
            if (player.user->data.money < slot->price) {
                reply.code = kFamilyNotAllowed;
                return Reply(s2c_family::kHired, SHiredHero{reply, {}});
            }
            player.user->RemoveMoney(slot->price);
            ++slot->hiredCount;
            // The count belongs to the shared family record, so its member data is reloaded after
            // the change.
            player.user->family.record->ReloadMemberPak();
            hires.Give(player.roleId, CopyOf(*slot, memberId, lineUpKind));
        }
        return Reply(s2c_family::kHired, SHiredHero{reply, SSentHero(*slot->hero.Get())});
    }

    // Writes the hero out as bytes. The hire thus holds no pointer into the garrison, and stays
    // usable when the member calls the hero back or puts another in the place.
    static HiredHero CopyOf(const FamilyGarrisonInfo& slot, uint64_t memberId, int32_t lineUpKind) {
        QoPacket form(QoPacket::kMaxCapacity);
        form.BeginWrite();
        CGameSystemHero::WriteNpcDatabase(*slot.hero.Get(), form);
        // The braces fill HiredHero by position, so their order must follow its fields. The last
        // one copies the written bytes out of the packet, which ends with this call.
        return {lineUpKind,
                memberId,
                slot.heroId,
                static_cast<int32_t>(slot.combat),
                {form.GetData(), form.GetData() + form.GetDataSize()}};
    }
};

const FeatureEntry g_garrison("garrison", Make<Garrison>);

}  // namespace
}  // namespace localserver
