// A camp's capital and court: what its members share, their posts, the banquet, donations and the camp's skills.

#include <algorithm>

#include "common/data/camp_war_tables.h"
#include "common/data/resources.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"
#include "localserver/game/camp_war.h"
#include "localserver/people/stand_ins.h"

namespace localserver {
namespace {

// Serves the requests made in a camp's capital and court. Handlers begin with CheckOpenCity, since
// the camp's shared data is found through the player's own camp. Personal limits, such as the day
// of the last worship or meal, are kept in the member's record, while resources, cool-downs and
// the banquet belong to the camp. Merit goes through CampWars::GiveMerit and is followed by
// TellNews; changes to the shared data are also sent to the camp's members who are in the game.
constexpr int kPercent = 100;

const CGsCampWarMgr& Rules() {
    return *CampWarSystem_Shared();
}

class CampWarCourt : public Feature {
    bool Start() override {
        using namespace c2s_camp_war;
        Serve(kOpenCapital, &CampWarCourt::OpenCapital);
        Serve(kTakeReward, &CampWarCourt::TakeReward);
        Serve(kTakeWeekReward, &CampWarCourt::TakeWeekReward);
        Serve(kLeaveCamp, &CampWarCourt::LeaveCamp);
        Serve(kOpenCourt, &CampWarCourt::OpenCourt);
        Serve(kWorship, &CampWarCourt::Worship);
        Serve(kOpenBanquet, &CampWarCourt::OpenBanquet);
        Serve(kEat, &CampWarCourt::Eat);
        Serve(kDonate, &CampWarCourt::Donate);
        Serve(kUseSkill, &CampWarCourt::UseSkill);
        return true;
    }

    CampWars& Wars() const { return GetRealm().features.Get<CampWars>(); }
    // Returns the live data of the war, so changes through the reference reach the whole camp. The
    // player must have a camp: the index is the camp less one, and at() throws for 0.
    CampWarCampData& CampOf(const Player& player) const {
        return Wars().WarOf(player.area).CampOf(player.user->campWar.camp);
    }
    // Null when nobody in the camp holds the highest post. The pointer leads to the member and not
    // into the local list, so it stays usable after the return.
    const WarMember* HeadOf(const Player& player) const {
        const std::vector<WarMember*> members = Wars().Rank(player.area, player.user->campWar.camp);
        const auto isHead = [](const WarMember* member) { return member->record->post == kCampPostHead; };
        const auto found = std::find_if(members.begin(), members.end(), isHead);
        return found == members.end() ? nullptr : *found;
    }
    void TellCamp(const Player& player) const {
        for (Player* member : Wars().PlayersOf(player.area, player.user->campWar.camp)) {
            // The reply is built anew for each recipient, because CampReply depends on the player
            // who gets it.
            member->Send(Wars().CampReply(*member));
        }
    }

    Reply ShowCamps(Player& player, const s2c_camp_war::Message<>& answer) {
        if (const CampWarError error = Rules().CheckOpenCity(*player.user)) return WarRefusal(error);
        Wars().ShowCamps(player);
        return Reply(answer);
    }
    Reply OpenCapital(Player& player) { return ShowCamps(player, s2c_camp_war::kCapitalOpened); }

    // A Sovereign who is a stand-in opens the banquet for the day's first visitor.
    Reply OpenCourt(Player& player) {
        // A failed check isn't answered here; ShowCamps below makes the same check and sends the
        // refusal.
        if (Rules().CheckOpenCity(*player.user) == kCampWarOk) {
            const WarMember* head = HeadOf(player);
            // Later visitors of the day change nothing, because BeginBanquet stops when the camp
            // has had its banquet. A Sovereign who is a real player has to open it through
            // OpenBanquet.
            if (head && StandIns::HasId(head->record->userId) && Rules().IsBanquetTime()) BeginBanquet(player);
        }
        return ShowCamps(player, s2c_camp_war::kCourtOpened);
    }

    // The player's share of what the camp has earned yesterday.
    Reply TakeReward(Player& player) {
        if (const CampWarError error = Rules().CheckOpenCity(*player.user)) return WarRefusal(error);
        WarMember& self = Wars().MemberOf(player);
        const CampWarCampData& camp = CampOf(player);
        // Both numbers must be above zero: a member who gave nothing yesterday has no share.
        // LeaveCamp relies on this when it clears the member's contributions.
        const bool hasShare = self.record->contributionYesterday > 0 && camp.contributionYesterday > 0;
        if (!hasShare || self.record->collectionDay == GetNowDay(0)) return WarRefusal(kCampWarWrongTime);
        // Marks the day as collected, so a second request on the same day is refused above.
        self.record->collectionDay = GetNowDay(0);
        const SCampWarIncome share =
            GetCampShare(camp.yesterday, self.record->contributionYesterday, camp.contributionYesterday);
        // The share has three parts: feats become merit in the war, while diamonds and gold go to
        // the user as ordinary rewards.
        Wars().GiveMerit(player.area, self, static_cast<int>(share.feats));
        GrantAndTell(player, {{kRewardDiamonds, static_cast<int32_t>(share.diamonds)},
                              {kRewardGold, static_cast<int32_t>(share.gold)}});
        Wars().TellNews();
        // Sent after the collection day is set, so that the reply is built from the new state.
        player.Send(Wars().CampReply(player));
        return Reply(s2c_camp_war::kRewardTaken);
    }

    Reply TakeWeekReward(Player& player) {
        if (const CampWarError error = Rules().CheckOpenCity(*player.user)) return WarRefusal(error);
        CampWarUserData& record = *Wars().MemberOf(player).record;
        const uint32_t week = GetWeek(1, 0);
        const SCampWarPostInfo* post = ResFindCampWarPost(record.post);
        // The lowest post and anything below it earn no weekly reward. A post without an entry in
        // the table is refused before its rewards are read.
        if (record.post <= kCampPostLowest || !post || record.weeklyRewardWeek == week) {
            return WarRefusal(kCampWarWrongTime);
        }
        // Stored before the reward is granted; the check above then refuses until the week
        // changes.
        record.weeklyRewardWeek = week;
        GrantAndTell(player, RewardsOf(player, post->rewards));
        return Reply(s2c_camp_war::kWeekRewardTaken);
    }

    // The price must be less than what the player has.
    Reply LeaveCamp(Player& player) {
        CGameUser& user = *player.user;
        const int price = Rules().GetSettings().treasonDiamonds;
        if (const CampWarError error = Rules().CheckOpenCity(user)) return WarRefusal(error);
        if (!Rules().IsTreasonTime()) return WarRefusal(kCampWarWrongTime);
        if (user.data.diamonds <= price) return WarRefusal(kCampWarLacksDiamonds);
        user.RemoveDiamond(price);
        for (const auto& city : Wars().WarOf(player.area).map.Cities()) {
            // Cities without a team of this player are left alone, so they are neither checked for
            // the end of a fight nor marked as changed.
            if (city->GetUserTeamNum(player.roleId) == 0) continue;
            city->RemoveFightTeam(player.roleId);
            city->CheckFightOver();
            Wars().MarkCity(player.area, *city);
        }
        CampWarUserData& record = *Wars().MemberOf(player).record;
        // Must come before Join, because CampOf finds the camp through the player, who is about to
        // have none. If the camp has 500 for today and the player gave 120 of it, 380 remain.
        CampOf(player).contributionToday -= record.contributionToday;  // yesterday's shares stand
        // With yesterday's part at 0 too, TakeReward refuses the player, so no share can be
        // carried over into another camp.
        record.contributionToday = record.contributionYesterday = 0;
        Wars().Join(player, 0);
        Wars().MarkMember(player.roleId);
        Wars().TellNews();
        return Reply(s2c_camp_war::kCampLeft);
    }

    Reply Worship(Player& player) {
        if (const CampWarError error = Rules().CheckOpenCity(*player.user)) return WarRefusal(error);
        WarMember& self = Wars().MemberOf(player);
        const WarMember* head = HeadOf(player);
        // The head can't worship themselves. The test compares addresses, so it needs Rank and
        // MemberOf to lead to the same stored member.
        if (!head || head == &self || self.record->worshipDay == GetNowDay(0)) return WarRefusal(kCampWarWrongTime);
        self.record->worshipDay = GetNowDay(0);
        Wars().GiveMerit(player.area, self, Rules().GetSettings().worshipReward);
        Wars().TellNews();
        return Reply(s2c_camp_war::kWorshipped);
    }

    // The banquet.

    bool BeginBanquet(const Player& player) const {
        CampWarCampData& camp = CampOf(player);
        // One banquet per camp and day; false tells OpenBanquet to refuse.
        if (camp.banquetDay == GetNowDay(0)) return false;
        camp.banquetDay = GetNowDay(0);
        // The day limits the banquet to once, and the time is where Eat starts to count its
        // length.
        camp.banquetTime = GetServerTime();
        TellCamp(player);
        return true;
    }

    Reply OpenBanquet(Player& player) {
        if (const CampWarError error = Rules().CheckOpenCity(*player.user)) return WarRefusal(error);
        // This rule decides whether the player may open a banquet now; BeginBanquet itself checks
        // only the day.
        if (const CampWarError error = Rules().CheckCanOpenBanquet(*player.user)) return WarRefusal(error);
        return BeginBanquet(player) ? Reply(s2c_camp_war::kBanquetOpened) : WarRefusal(kCampWarWrongTime);
    }

    // One of either kind: the first two meals restore stamina, the others strengthen the teams that the player sends.
    Reply Eat(Player& player, int32_t meal) {
        const SCampWarSettings& settings = Rules().GetSettings();
        if (const CampWarError error = Rules().CheckOpenCity(*player.user)) return WarRefusal(error);
        const CampWarCampData& camp = CampOf(player);
        // The banquet needs both conditions: with a start at 1000 and a length of 600, meals are
        // served through 1599, but a change of the day ends it sooner.
        const bool isOn =
            camp.banquetDay == GetNowDay(0) && GetServerTime() < camp.banquetTime + settings.banquetLength;
        // The range of the meal is checked before it is used as an index into the rewards and
        // costs.
        if (!isOn || meal < 0 || meal >= SCampWarSettings::kMeals) return WarRefusal(kCampWarWrongTime);
        WarMember& self = Wars().MemberOf(player);
        const bool isStrengthening = meal >= SCampWarSettings::kMeals / 2;
        // A reference into the member's record, so the assignment after the payment is what uses
        // up the meal. The two kinds have separate days, which allows one of each per day.
        uint32_t& day = self.record->banquetDays[isStrengthening ? 1 : 0];
        if (day == GetNowDay(0)) return WarRefusal(kCampWarWrongTime);
        const int reward = settings.mealRewards[meal];
        // The whole reward must fit: with a maximum of 100 and 90 points left, a meal of 20 is
        // refused. This comes before Spend, so the refusal costs nothing.
        if (!isStrengthening && player.user->stamina.points + reward > GetMaxBp()) {
            return Refuse(player, "UI_BUY_BP_MAX", EatenReply(self));
        }
        // Even meals cost gold and odd ones diamonds, so either kind can be had for either
        // currency.
        const bool isForGold = meal % 2 == 0;
        if (const CampWarError error = Spend(*player.user, settings.mealCosts[meal], isForGold))
            return WarRefusal(error);
        // Set only after the payment, so a player who couldn't pay may try again.
        day = GetNowDay(0);
        if (isStrengthening) {
            // Replaces an earlier bonus and doesn't add to it. CampWarCities::Strengthen applies
            // it to teams sent before the end time.
            self.mealPower = reward;
            self.mealPowerEnd = GetServerTime() + settings.banquetPowerLength;
        } else {
            player.user->AddUserBp(static_cast<int16_t>(reward));
        }
        return EatenReply(self);
    }

    static Reply EatenReply(const WarMember& self) { return Reply(s2c_camp_war::kEaten, self.record->banquetDays); }

    // A balance equal to the price is enough here, unlike in LeaveCamp. A refusal takes nothing.
    static CampWarError Spend(CGameUser& user, int price, bool isGold) {
        if (isGold) {
            if (user.data.money < price) return kCampWarLacksGold;
            user.RemoveMoney(price);
        } else {
            if (user.data.diamonds < price) return kCampWarLacksDiamonds;
            user.RemoveDiamond(price);
        }
        return kCampWarOk;
    }

    // The last kind costs diamonds and isn't limited.
    Reply Donate(Player& player, int32_t which) {
        const SCampWarSettings& settings = Rules().GetSettings();
        if (const CampWarError error = Rules().CheckOpenCity(*player.user)) return WarRefusal(error);
        WarMember& self = Wars().MemberOf(player);
        const bool isForGold = which != SCampWarSettings::kDonations - 1;
        const bool isKnown = which >= 0 && which < SCampWarSettings::kDonations;
        // An unknown kind is turned away before it can index the costs. Donations for gold stop
        // once the day's number is reached.
        if (!isKnown || (isForGold && self.record->donations >= settings.donationsPerDay)) {
            return WarRefusal(kCampWarWrongTime);
        }
        if (const CampWarError error = Spend(*player.user, settings.donationCosts[which], isForGold)) {
            return WarRefusal(error);
        }
        if (isForGold) ++self.record->donations;
        // The donation counts twice: as resources that the camp's skills spend, and below as merit
        // for the giver.
        CampOf(player).resources += static_cast<uint32_t>(settings.donationResources[which]);
        Wars().GiveMerit(player.area, self, settings.donationFeats[which]);
        Wars().TellNews();
        TellResources(player);
        return Reply(s2c_camp_war::kDonated, self.record->donations);
    }

    void TellResources(const Player& player) const {
        for (Player* member : Wars().PlayersOf(player.area, player.user->campWar.camp)) {
            member->Send(s2c_camp_war::kResources, CampOf(player).resources);
        }
    }

    // The camp's skills.

    Reply UseSkill(Player& player, int32_t skillId, int32_t cityId) {
        // Refusals and success share this message, so the client learns the outcome of a skill
        // from its code.
        const auto answer = [](CampWarError error) {
            return Reply(s2c_camp_war::kSkillUsed, static_cast<uint8_t>(error));
        };
        if (const CampWarError error = Rules().CheckOpenCity(*player.user)) return answer(error);
        const SCampWarSkillInfo* info = ResFindCampWarSkill(skillId);
        // Keeps the id within the camp's cool-downs, which it indexes below; 0 is no skill.
        if (!info || skillId < 1 || skillId >= CampWarCampData::kSkills) return answer(kCampWarCityChanged);
        // May be null, which is right for a skill that works on the whole camp. CheckSkill decides
        // which skills need a city.
        CampWarCityData* city = Wars().WarOf(player.area).map.GetCityData(cityId);
        if (const CampWarError error = CheckSkill(player, *info, city)) return answer(error);

        CampWarCampData& camp = CampOf(player);
        // CheckSkill has made sure that the resources cover the cost, so this unsigned subtraction
        // can't wrap around.
        camp.resources -= static_cast<uint32_t>(info->cost);
        camp.coolDownEnds[skillId] = GetServerTime() + static_cast<uint32_t>(info->coolDown);
        // After CheckSkill, no city means the call to arms. Its end time is stored with the camp,
        // and the teams sent until then are strengthened.
        if (city) {
            Work(*info, *city);
            Wars().MarkCity(player.area, *city, true);
        } else {
            camp.skillEndTime = GetServerTime() + static_cast<uint32_t>(info->duration);
        }
        Wars().Note(player.area, city ? "CAMP_EVENT_CITY_DECREE" : "CAMP_EVENT_DECREE", player.user->name,
                    player.user->campWar.camp, skillId, cityId);
        for (Player* member : Wars().PlayersOf(player.area, player.user->campWar.camp)) {
            member->user->SysMsg(info->marquee, kSysMsgMarquee);
            // Members need the end time only for the skill that concerns the whole camp.
            if (!city) member->Send(s2c_camp_war::kSkillNoticed, 0, camp.skillEndTime);
        }
        Wars().TellNews();
        TellCamp(player);
        TellResources(player);
        return answer(kCampWarOk);
    }

    CampWarError CheckSkill(const Player& player, const SCampWarSkillInfo& info, const CampWarCityData* city) const {
        const CampWarCampData& camp = CampOf(player);
        // The order of the checks decides which reason the player sees when several apply; the
        // post comes first.
        if (Wars().Find(player.area, player.roleId)->record->post != kCampPostHead) return kCampWarNotHead;
        if (camp.resources < static_cast<uint32_t>(info.cost)) return kCampWarLacksResources;
        if (GetServerTime() < camp.coolDownEnds[info.id]) return kCampWarSkillCools;
        if (info.id == kCampCallToArms) return city ? kCampWarCityChanged : kCampWarOk;
        // Reinforcements and a truce are for cities of the player's own camp, the other skills for
        // cities that aren't.
        const bool isForOwn = info.id == kCampReinforcements || info.id == kCampTruce;
        if (!city || isForOwn != (city->camp == player.user->campWar.camp)) return kCampWarCityChanged;
        // A full army is refused here, so Work has room for at least one more.
        if (info.id == kCampReinforcements && city->GetSysArmyNum() >= city->GetInfo().armyMaxNum)
            return kCampWarArmyFull;
        if (info.id == kCampSabotage && city->GetSysArmyNum() == 0) return kCampWarNoArmy;
        return kCampWarOk;
    }

    static void Work(const SCampWarSkillInfo& info, CampWarCityData& city) {
        const int army = city.GetSysArmyNum();
        const uint32_t end = GetServerTime() + static_cast<uint32_t>(info.duration);
        switch (info.id) {
            case kCampReinforcements:
                // Limited by the free room: with 8 of 10 in place and a skill that brings 5, only
                // 2 are added.
                return city.CreateNpcArmy(std::min(info.param1, city.GetInfo().armyMaxNum - army));
            case kCampSabotage:
                // A percentage, but at least one: 20 percent of 25 removes 5, while 10 percent of
                // 7 rounds down to 0 and still removes 1. CheckSkill has refused a city without an
                // army.
                city.RemoveNpcArmy(std::max(army * info.param1 / kPercent, 1));
                return city.CheckFightOver();
            case kCampTruce:
                // Replaces the earlier end of the lock and doesn't extend it.
                city.lockedForOthersUntil = end;
                return;
            case kCampSiege:
                // "Own" is seen from the city: a siege is laid on a city of another side, so this
                // lock concerns the camp that holds it and not the player's.
                city.lockedForOwnUntil = end;
                return;
        }
    }
};

const FeatureEntry g_campWarCourt("camp_war_court", Make<CampWarCourt>);

}  // namespace
}  // namespace localserver
