// The tower. The client runs its fights, so the servers trust its results if they are possible. Everything else is
// checked.

#include "common/protocol/tower.h"

#include <algorithm>
#include <set>

#include "common/data/npc_table.h"
#include "common/data/resources.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/record/stored_fields.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/misc/name_table.h"
#include "localserver/game/hires.h"
#include "localserver/people/own_line_up.h"
#include "localserver/realm/realm.h"
#include "qo_lib/ini.h"

namespace localserver {
namespace {

constexpr int kLeader = 2;  // the enemy whose portrait the floor shows

// The fight that a player has entered. It outlasts a lost connection, but not the login.
struct OpenFight {
    // Set by Enter, and cleared by End, Reset and ClimbFast. It makes each entry good for one
    // outcome.
    bool isOpen = false;
    // Set by End and used up by the next matching SaveHire.
    bool awaitsHire = false;  // what the hired hero has left follows the outcome
};

// A floor goes through a fixed course. SaveLineUp and SaveHire choose the fighters, Enter opens a
// fight, End applies its outcome, and TakeChest pays for a finished floor and goes up. Reset
// starts again, and ClimbFast replaces the fights with diamonds. The climb is kept in the user,
// while OpenFight belongs to the player's login; a floor of 0 means that the tower hasn't opened
// yet.
class Tower : public Feature {
    bool Start() override {
        Serve(c2s_tower::kSaveLineUp, &Tower::SaveLineUp);
        Serve(c2s_tower::kTakeChest, &Tower::TakeChest);
        Serve(c2s_tower::kReset, &Tower::Reset);
        Serve(c2s_tower::kEnd, &Tower::End);
        Serve(c2s_tower::kSaveHire, &Tower::SaveHire);
        Ignore(c2s_tower::kSaveHiredHero);  // the family has given the true one
        Serve(c2s_tower::kClimbFast, &Tower::ClimbFast);
        Serve(c2s_tower::kEnter, &Tower::Enter);
        Relay(EV_CreLevelUp, &Tower::OpenWhenGrown);
        // Without the name table the feature doesn't start, because NameFloor draws the enemies'
        // names from it.
        return LoadTableFile(m_names, "nametable.csv", ETexts::kNone);
    }

    void Keep(CGameUser& user, CStoredFields& fields) override {
        fields("babelPatch", user.tower.patches);
        fields.Form("babel", [&user](QoPacket& block) {
            CBabelHeroInfo& climb = user.GetBabel();
            uint8_t version = 1;  // there is only one
            block << version << climb.fastFights;
            climb.SerializeHeroDB(block);
            climb.SerializeHeroIndexDB(block);
            // The enemies are part of the block only once the tower is open. The order of the
            // calls here is the stored format, so moving one would make existing records
            // unreadable.
            if (SerializePresence(block, climb.floor > 0)) {
                climb.SerializeEnemy(block);
                climb.SerializeEnemyInfoDB(block);
            }
            climb.SerializeGarrison(block);
            block << climb.hire.data << climb.hire.combat;
        });
    }

    // None of it is part of the user's form.
    void OnWholeUser(Player& player) override {
        // May open the tower right now. If the rules don't allow that yet, nothing about it is
        // sent.
        if (!Begin(*player.user)) return;
        TellClimb(player);
        TellHire(player);
        player.Send(s2c_tower::kFastClimbs, player.user->GetBabel().fastFights);
        player.user->OnBabelPatchUpdate(0);
    }

    void OnNewDay(Player& player) override {
        // Set back even while the tower is closed, but the client is told only if it is open.
        player.user->GetBabel().fastFights = 0;
        if (player.user->GetBabel().floor == 0) return;
        TellHeroes(player);
        player.Send(s2c_tower::kFastClimbs, uint8_t{0});
    }

    void OpenWhenGrown(Player& player, CGameCreature& creature) {
        // Once the tower is open, later level-ups do nothing here. Before that, each one tries to
        // open it, and success sends the whole state.
        if (creature.IsUser() && player.user->GetBabel().floor == 0) OnWholeUser(player);
    }

    // The first enemies get the level that the player has when the tower opens.
    bool Begin(CGameUser& user) const {
        // CheckEnter is asked only while the floor is 0. The result is also true for a tower
        // opened earlier.
        if (user.GetBabel().floor == 0 && BabelSystem_Shared()->CheckEnter(user) == kBabelOk) GoUp(user);
        return user.GetBabel().floor > 0;
    }

    void GoUp(CGameUser& user) const {
        const int32_t floor = user.GetBabel().floor;
        user.GetBabel().SetNewFloor();
        // SetNewFloor may leave the floor as it was. The enemy then keeps its name, which a second
        // NameFloor would replace with another random one.
        if (user.GetBabel().floor != floor) NameFloor(user);
    }
    void NameFloor(CGameUser& user) const {
        CBabelHeroInfo& climb = user.GetBabel();
        const CGameNpc* leader = climb.enemies[kLeader].Get();
        // Without a leader, the name, picture and level stay as they are.
        if (!leader) return;
        climb.enemyName = m_names.GetRandomName();
        climb.enemyPicture = leader->GetNpcInfo()->head;
        climb.enemyLevel = leader->GetLevel();
    }

    static void TellHeroes(Player& player) {
        const CBabelHeroInfo& climb = player.user->GetBabel();
        player.Send(s2c_tower::kHeroes, climb, climb);
    }
    static void TellEnemyStates(Player& player) { player.Send(s2c_tower::kEnemyStates, player.user->GetBabel()); }
    static void TellClimb(Player& player) {
        TellHeroes(player);
        player.Send(s2c_tower::kEnemies, player.user->GetBabel());
        TellEnemyStates(player);
    }
    // Also sent when there is none, because the client may show a hero that the family hasn't sent.
    static void TellHire(Player& player) {
        CBabelHeroInfo::Hire& hire = player.user->GetBabel().hire;
        STowerHiredHero copy;
        if (hire.IsSet()) {
            // The hired hero is held as bytes in its stored form, so it is read into a temporary
            // hero for the message. If there is none, an untouched copy is sent.
            QoPacket form(hire.data.bytes.data(), static_cast<int>(hire.data.bytes.size()));
            form.BeginRead();
            copy.hero.SerializeDatabase(form);
        }
        player.Send(s2c_tower::kHire, hire, copy);
    }

    // The client asks the same rules first, so it is behind.
    static Reply Reject(Player& player) {
        player.user->SysMsg("MSG_NOT_POSSIBLE", kSysMsgToast);
        player.SendWholeUser();
        return Reply::None();
    }

    Reply SaveLineUp(Player& player, const LineUp& lineUp) {
        CBabelHeroInfo& climb = player.user->GetBabel();
        const int lowestLevel = GetSpecialSetting("babel", "enter_hero_level");
        // The line-up is built anew, and a place whose hero fails a check simply stays empty. The
        // request as a whole isn't refused.
        climb.lineUp = kEmptyLineUp;
        std::set<int32_t> slots;
        for (int place = 0; place < kLineUpSize; ++place) {
            const int32_t slot = lineUp[place];
            const SBabelHeroState* state = climb.heroStates.Find(slot);
            // The hero needs a state in this climb and must not be dead.
            const CGameNpc* hero = state && !state->dead ? player.user->GetHeroes().GetHero(slot) : nullptr;
            // The set lets a hero stand in one place only. If slots 3, 3 and 5 are sent and are
            // otherwise fit, the second place stays empty.
            if (hero && hero->GetLevel() >= lowestLevel && slots.insert(slot).second) climb.lineUp[place] = slot;
        }
        return Reply::None();
    }

    // One hero between two resets, and exactly as the family has sent it.
    Reply SaveHire(Player& player, const CBabelHeroInfo::Hire& told) {
        CBabelHeroInfo::Hire& hire = player.user->GetBabel().hire;
        Hires& hires = GetRealm().features.Get<Hires>();
        // A new hero is fetched only while none is set, so another choice can't replace the
        // present one. The member is recorded only after the hero could be made from the bytes.
        if (!hire.IsSet() && hires.Renew(player.roleId, told.memberId, told.heroId, kLineUpTower)) {
            if (const std::optional<HiredHero> given = hires.Take(player.roleId, kLineUpTower)) {
                hire.data.bytes = given->data;
                if (hire.MakeHero()) hire.memberId = given->memberId;
            }
        }
        // What remains must be about the hero that is held. A report about another one changes
        // nothing.
        if (hire.heroId != told.heroId || hire.memberId != told.memberId) return Reply::None();

        hire.position = told.position;
        // The flag is taken and cleared in one step, so one fight lets the client report the
        // hero's state once. The position may change without a fight.
        const bool hasFought = std::exchange(player.State<OpenFight>().awaitsHire, false);
        // A dead hero stays dead whatever is reported, and an impossible state is ignored.
        if (hasFought && !hire.state.dead && told.state.IsPossible()) hire.state = told.state;
        if (hasFought) TellHeroes(player);  // the others move up when the hired hero has fallen
        return Reply::None();
    }

    Reply Enter(Player& player) {
        CBabelHeroInfo& climb = player.user->GetBabel();
        CBabelHeroInfo::Hire& hire = climb.hire;
        // The player's own hero has priority over a hired one in the same place. A position of -1
        // means that the hired hero stands nowhere, so this must come before hasFighter is worked
        // out.
        if (hire.position >= 0 && climb.lineUp[hire.position] != kNoHero) hire.position = -1;
        const bool hasFighter = (hire.position >= 0 && !hire.state.dead) || climb.lineUp != kEmptyLineUp;
        // A finished floor can't be fought again: its chest has to be taken first, which leads up
        // to the next one.
        if (climb.floor == 0 || climb.IsFinishFloor() || !hasFighter) return Reject(player);
        // This also drops a wait for the hired hero's state left over from the fight before.
        player.State<OpenFight>() = {true, false};
        return Reply(s2c_tower::kEntered, FightersOf(*player.user, climb.lineUp));
    }

    // A second report, as after a lost connection, changes nothing.
    Reply End(Player& player, const STowerEnd& end) {
        CGameUser& user = *player.user;
        CBabelHeroInfo& climb = user.GetBabel();
        OpenFight& fight = player.State<OpenFight>();
        // The answer 1 tells the client that no fight was open, as after a repeated report.
        if (!fight.isOpen) return Reply(s2c_tower::kEnded, uint8_t{1});
        // The outcome must be for the saved line-up. A rejected report leaves the fight open,
        // because it is closed only afterwards.
        if (end.lineUp != climb.lineUp || !end.IsPossible()) return Reject(player);
        fight = {false, true};

        climb.UpdateHeroInfo(end);
        climb.RemoveDeadHeroInfo();
        if (climb.IsFinishFloor()) {
            // This is the claim that TakeChest uses up. The best floor goes by the maximum, so
            // climbing again after a reset can't lower it.
            user.tower.floorDone = true;
            user.tower.bestFloor = std::max(user.tower.bestFloor, climb.floor);
            Count(player, Deed::kTowerFloor, 0, 1);
        }
        TellHeroes(player);
        TellEnemyStates(player);
        return Reply(s2c_tower::kEnded, uint8_t{0});
    }

    Reply TakeChest(Player& player) {
        CGameUser& user = *player.user;
        CBabelHeroInfo& climb = user.GetBabel();
        // Reads and clears the claim in one step, so a second request for the same chest is
        // rejected.
        if (!std::exchange(user.tower.floorDone, false)) return Reject(player);

        // Both values depend on the current floor, so they are fetched before GoUp changes it.
        const STowerReward reward = CGsBabelMgr::GetRewardInfo(user, climb.floor);
        const int exp = CGsBabelMgr::GetBabelExp(user, climb.floor);
        for (const int32_t slot : climb.lineUp) {
            // Places without a hero give null and are skipped. A hired hero gets no experience, as
            // it isn't in this line-up.
            if (CGameNpc* hero = user.GetHeroes().GetHero(slot)) hero->AddExp(exp, true, true);
        }
        GoUp(user);
        Give(player, reward.gold, reward.patches, {{reward.itemId, reward.itemCount}});
        TellClimb(player);
        return Reply(s2c_tower::kChestTaken, reward);
    }

    static void Give(Player& player, int gold, int patches, std::vector<SReward> items) {
        // Patches are credited directly, while gold joins the items as a reward. AddUp then
        // combines the list before it is granted.
        player.user->AddBabelPatch(patches);
        items.push_back({kRewardGold, gold});
        GrantAndTell(player, AddUp(items));
    }

    Reply Reset(Player& player) {
        CGameUser& user = *player.user;
        if (BabelSystem_Shared()->CheckReset(user) != kBabelOk) return Reject(player);
        // A report that arrives late from the old fight now finds none open.
        player.State<OpenFight>() = {};
        user.GetBabel().RenewBabel();
        // Emptying the hire lets SaveHire take another hero for the new climb.
        user.GetBabel().hire = {};
        // The reset doesn't go through GoUp, so the first floor's enemy has to be named here.
        NameFloor(user);
        TellClimb(player);
        return Reply(s2c_tower::kWasReset);
    }

    // The player gets the chests of all floors from the current one up to the last that is counted, and continues above
    // them.
    Reply ClimbFast(Player& player) {
        CGameUser& user = *player.user;
        CBabelHeroInfo& climb = user.GetBabel();
        // Any result other than zero is an error and ends the request before something is paid or
        // changed.
        if (const BabelError error = BabelSystem_Shared()->CheckFastFight(user)) {
            return Reply(s2c_tower::kClimbedFast, error);
        }

        STowerClimb gain;
        player.State<OpenFight>() = {};
        // The floors and the price are both worked out while the climb is still unchanged. The
        // price is dereferenced on the strength of the check above.
        const int floors = CGsBabelMgr::CountFastFloors(user);
        user.RemoveDiamond(*CGsBabelMgr::FastPrice(user));
        ++climb.fastFights;
        // From floor 5 with 3 floors, this adds up the chests of 5, 6 and 7.
        for (int floor = climb.floor; floor < climb.floor + floors; ++floor) {
            const STowerReward reward = CGsBabelMgr::GetRewardInfo(user, floor);
            gain.gold += reward.gold;
            gain.patches += reward.patches;
            gain.items.push_back({reward.itemId, reward.itemCount});
            gain.potions.push_back(CGsBabelMgr::GetFastBabelExpItem(user, floor));
        }
        gain.items = AddUp(gain.items);
        gain.potions = AddUp(gain.potions);

        // Stops at the last floor counted, 7 in that example, and GoUp then leads to 8.
        climb.floor += floors - 1;
        // The current floor's chest is already in the sum, so a claim to it that is still open
        // must go, or it would be paid twice.
        user.tower.floorDone = false;
        Count(player, Deed::kTowerFloor, 0, floors);
        if (climb.floor < static_cast<int>(GetSpecialSetting("babel", "enter_max_floor"))) {
            GoUp(user);
        } else {
            // There is no floor above, so the player stays on this one. The enemies must be set
            // before NameFloor, which reads the leader from them, and their states are then
            // overwritten.
            climb.SetEnemyData();
            NameFloor(user);
            climb.enemyStates.fill({0, 0, true});
        }

        // A copy is joined for granting, because the reply still needs items and potions as
        // separate lists.
        std::vector<SReward> items = gain.items;
        items.insert(items.end(), gain.potions.begin(), gain.potions.end());
        Give(player, gain.gold, gain.patches, items);
        TellClimb(player);
        player.Send(s2c_tower::kFastClimbs, climb.fastFights);
        return Reply(s2c_tower::kClimbedFast, Result<BabelError, STowerClimb>{kBabelOk, gain});
    }

    // Filled once in Start and only read after that.
    CRoleNameTable m_names;
};

const FeatureEntry g_tower("tower", Make<Tower>);

}  // namespace
}  // namespace localserver
