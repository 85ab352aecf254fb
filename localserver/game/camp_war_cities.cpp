// The player's actions on the map of the camp war: joining a camp, sending teams, recalling them and healing heroes.

#include <algorithm>

#include "common/data/camp_war_tables.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "localserver/game/camp_war.h"
#include "localserver/people/own_line_up.h"

namespace localserver {
namespace {

// Serves what a client asks for while the war map is on its screen. Joining and sending teams
// follow the same path: the rules are asked first, the war is changed through CampWars, and
// TellNews goes out before the answer. WarView remembers what the player is looking at; Open,
// OpenCity and Watch fill it step by step, and the closing requests clear it. Sending a team takes
// the longest way, from CheckSend through the member's record and Strengthen to the city.
constexpr int kMostTeams = 5;  // of one player in one city

const CGsCampWarMgr& Rules() {
    return *CampWarSystem_Shared();
}

// Has no fields of its own: whatever a request changes lives in CampWars, in the user or in the
// player's WarView.
class CampWarCities : public Feature {
    bool Start() override {
        using namespace c2s_camp_war;
        Serve(kOpen, &CampWarCities::Open);
        Serve(kClose, &CampWarCities::Close);
        Serve(kJoin, &CampWarCities::Join);
        Serve(kOpenCity, &CampWarCities::OpenCity);
        Serve(kCloseCity, &CampWarCities::CloseCity);
        Serve(kWatch, &CampWarCities::Watch);
        Serve(kUnwatch, &CampWarCities::Unwatch);
        Serve(kSendTeam, &CampWarCities::SendTeam);
        Serve(kCallBackTeam, &CampWarCities::CallBack);
        Serve(kOpenDefence, &CampWarCities::OpenDefence);
        Serve(kOpenCure, &CampWarCities::OpenCure);
        Serve(kCure, &CampWarCities::Cure);
        Serve(kOpenEvents, &CampWarCities::OpenEvents);
        return true;
    }

    CampWars& Wars() const { return GetRealm().features.Get<CampWars>(); }
    // The result can be null, because the id comes from a client or from a view without a city, so
    // callers test it before use.
    CampWarCityData* FindCity(const Player& player, int32_t cityId) const {
        return Wars().WarOf(player.area).map.GetCityData(cityId);
    }

    Reply Open(Player& player) {
        if (const CampWarError error = Rules().CheckOpenPanel(*player.user)) return WarRefusal(error);
        // Replaces the whole view, so a city that was still marked as open or watched is forgotten
        // as well.
        player.State<WarView>() = {true};
        Wars().ShowCamps(player);
        std::vector<SCampWarCityState> cities;
        for (const auto& city : Wars().WarOf(player.area).map.Cities()) cities.push_back({city->GetId(), *city});
        return Reply(s2c_camp_war::kOpened, cities);
    }

    Reply Close(Player& player) {
        player.State<WarView>() = {};
        return Reply::None();
    }

    // Camp 0 means the one with the fewest cities.
    Reply Join(Player& player, uint8_t camp) {
        if (const CampWarError error = Rules().CheckOpenPanel(*player.user)) return WarRefusal(error);
        // A player who already has a camp can't switch here, and a number above kCamps would find
        // no camp data.
        if (player.user->campWar.camp != 0 || camp > kCamps) return WarRefusal(kCampWarWrongTime);
        const CampWarMap& map = Wars().WarOf(player.area).map;
        if (camp == 0) {
            camp = 1;
            for (uint8_t other = 2; other <= kCamps; ++other) {
                // The comparison is strict, so the lower number wins a tie: with 3 cities each,
                // camp 1 stays chosen over camp 2; with 3 against 2, camp 2 takes its place.
                if (map.CountCities(other) < map.CountCities(camp)) camp = other;
            }
        }
        // The order matters: the player joins first, so that the news and the camps shown
        // afterwards already include the new member.
        Wars().Join(player, camp);
        Wars().TellNews();
        Wars().ShowCamps(player);
        return Reply(s2c_camp_war::kJoined, camp);
    }

    Reply OpenCity(Player& player, int32_t cityId) {
        if (const CampWarError error = Rules().CheckOpenCity(*player.user)) return WarRefusal(error);
        CampWarCityData* city = FindCity(player, cityId);
        if (!city) return WarRefusal(kCampWarCityChanged);
        // Watch takes no city of its own and relies on this id.
        player.State<WarView>().cityId = cityId;
        player.Send(CampWars::CityReply(player, *city));
        return Reply(s2c_camp_war::kCityOpened, cityId);
    }

    Reply CloseCity(Player& player) {
        player.State<WarView>().cityId = 0;
        // Watching ends together with the city, as the fight is part of its view.
        return Unwatch(player);
    }

    Reply Watch(Player& player) {
        WarView& view = player.State<WarView>();
        // OpenCity must have come before. Without an open city the id is 0, and a failed lookup is
        // refused.
        CampWarCityData* city = FindCity(player, view.cityId);
        if (!city) return WarRefusal(kCampWarCityChanged);
        view.isWatching = true;
        player.Send(s2c_camp_war::kFight, *city);
        return Reply(s2c_camp_war::kWatching);
    }

    Reply Unwatch(Player& player) {
        player.State<WarView>().isWatching = false;
        return Reply::None();
    }

    // The client has made the same check, but the cities may have changed since.
    CampWarError CheckSend(const Player& player, const SCampWarTeam& team, const CampWarCityData* city) const {
        const uint8_t camp = player.user->campWar.camp;
        if (const CampWarError error = Rules().CheckOpenCity(*player.user)) return error;
        if (!Rules().IsWarTime()) return kCampWarWrongTime;
        // The null test must stay in front, since the rest of the checks use the city.
        if (!city || !city->GetInfo().isSend) return kCampWarCityChanged;
        const bool isOwn = city->camp == camp;
        std::vector<int> way;
        const CampWarMap& map = Wars().WarOf(player.area).map;
        // Only the result counts here; the way itself is dropped. The lookup of the camp's main
        // city needs a camp of at least 1, because at() throws for the index that 0 would give.
        const bool isReached = map.GetWay(g_campMain.at(camp - 1u), city->GetId(), camp, way);
        // The side must fit the owner: a team for a city of the player's camp has to defend, and
        // one for another city must not. If the city changed hands after the client's check, the
        // two disagree and the team is refused.
        if (!isReached || isOwn != (team.side == SCampWarTeam::kToDefend)) return kCampWarCityChanged;
        // Safety stops attackers only; a camp may still send defenders to its own safe city.
        if (!isOwn && city->state == kCitySafe) return kCampWarCitySafe;
        // A lock that ends in this very second no longer holds.
        if (city->GetLockEnd(camp) > GetServerTime()) return isOwn ? kCampWarLockedForOwn : kCampWarLockedForOthers;
        // With five teams already in the city, the sixth is refused.
        if (city->GetUserTeamNum(player.roleId) >= kMostTeams) return kCampWarManyTeams;
        return IsOwnTeam(*player.user, team.heroes, Rules().GetSettings().heroLevel) ? kCampWarOk : kCampWarHeroBusy;
    }

    Reply SendTeam(Player& player, const SCampWarTeam& request) {
        CampWarCityData* city = FindCity(player, request.cityId);
        if (const CampWarError error = CheckSend(player, request, city)) return WarRefusal(error);
        std::vector<CGameNpc*> fighters;
        // Empty places in the request are skipped, so the fighters may be fewer than the slots.
        // CheckSend has already passed these slots through IsOwnTeam.
        for (const int32_t slot : request.heroes) {
            if (slot != kNoHero) fighters.push_back(player.user->GetHeroes().GetHero(slot));
        }
        WarMember& self = Wars().MemberOf(player);
        // Zero means that the team can be made; other values go to the client as a CampWarError.
        if (const auto error = self.record->CheckCreateFight(fighters)) {
            return WarRefusal(static_cast<CampWarError>(error));
        }
        const CampWarUserData::Team team = self.record->CreateFightTeam(*player.user, fighters);
        // Comes before the city receives the team, so that it arrives with its full power.
        Strengthen(player, self, *team);
        city->AddFightTeam(team);
        Wars().MarkMember(player.roleId);
        Wars().TellNews();
        // Success uses the same message as a refusal, with the code kCampWarOk.
        return WarRefusal(kCampWarOk);
    }

    // From the camp's call to arms, and from the player's meals at the banquet.
    void Strengthen(const Player& player, const WarMember& self, CampWarFightData& team) const {
        const uint32_t now = GetServerTime();
        const SCampWarSkillInfo* call = ResFindCampWarSkill(kCampCallToArms);
        // Both bonuses are settled when a team is sent and can apply together. Their end times are
        // exclusive, and an end of 0 means no bonus.
        if (call && now < Wars().WarOf(player.area).CampOf(self.camp).skillEndTime) team.UpPower(call->param1);
        if (now < self.mealPowerEnd) team.UpPower(self.mealPower);
    }

    Reply CallBack(Player& player, int32_t cityId, int32_t serial) {
        // An unknown city isn't refused: the player still gets fresh news and the usual answer.
        if (CampWarCityData* city = FindCity(player, cityId)) {
            city->RemoveFightTeam(player.roleId, serial);
            // Must follow the removal, because the teams that are left decide whether the fight
            // goes on.
            city->CheckFightOver();
            Wars().MarkCity(player.area, *city);
        }
        Wars().MarkMember(player.roleId);
        Wars().TellNews();
        return Reply(s2c_camp_war::kTeamCalledBack);
    }

    Reply ShowHeroes(Player& player, const s2c_camp_war::Message<>& answer) {
        if (const CampWarError error = Rules().CheckOpenCity(*player.user)) return WarRefusal(error);
        // Brings the heroes' states up to date before ShowOwn sends them.
        Wars().MemberOf(player).record->CheckUserHeroState();
        Wars().ShowOwn(player);
        return Reply(answer);
    }
    Reply OpenDefence(Player& player) { return ShowHeroes(player, s2c_camp_war::kDefenceOpened); }
    Reply OpenCure(Player& player) { return ShowHeroes(player, s2c_camp_war::kCureOpened); }

    // Heroes that have recovered in the meantime cost nothing.
    Reply Cure(Player& player, const SCampCure& cure) {
        if (const CampWarError error = Rules().CheckOpenCity(*player.user)) return WarRefusal(error);
        CampWarUserData& record = *Wars().MemberOf(player).record;
        std::vector<CampWarUserData::Hero> wounded;
        record.GetNeedCureHero(wounded);
        std::vector<uint32_t> cured;
        int64_t seconds = 0;
        // Walks the wounded and not the request, so an id that is sent twice counts once, and an
        // id of a healthy or unknown hero adds nothing to the price.
        for (const CampWarUserData::Hero& hero : wounded) {
            const auto& chosen = cure.heroes;
            if (std::find(chosen.begin(), chosen.end(), static_cast<int32_t>(hero->heroId)) == chosen.end()) continue;
            cured.push_back(hero->heroId);
            // Gold is charged by the time that is left: heroes with 60 and 90 seconds to go make
            // 150 seconds, while the other payments count them as 2 heroes.
            seconds += hero->cureUntil - GetServerTime();
        }
        // Payment comes first; if it fails, nobody is healed.
        if (const CampWarError error = Pay(*player.user, cure.payment, seconds, static_cast<int>(cured.size()))) {
            return WarRefusal(error);
        }
        record.CureHero(cured);
        Wars().ShowOwn(player);
        return Reply(s2c_camp_war::kCured);
    }

    static CampWarError Pay(CGameUser& user, uint8_t payment, int64_t seconds, int heroes) {
        const SCampWarSettings& settings = Rules().GetSettings();
        // Stands before the choice of payment, so a request that heals nobody succeeds without
        // taking anything.
        if (heroes == 0) return kCampWarOk;
        if (payment == kCureForGold) {
            // Calculated in 64 bits, because the waiting times of several heroes add up before
            // they are multiplied.
            const int64_t price = seconds * settings.cureGold;
            if (user.data.money < price) return kCampWarLacksGold;
            user.RemoveMoney(static_cast<int>(price));
        } else if (payment == kCureForDiamonds) {
            const int price = heroes * settings.cureDiamonds;
            if (user.data.diamonds < price) return kCampWarLacksDiamonds;
            user.RemoveDiamond(price);
        } else {
            // Any other payment value ends up here. An item of 0 counts as having none, so the
            // request is refused.
            const int item = settings.cureItem;
            const bool hasEnough = item && user.GetBags().GetItemCount(item) >= heroes;
            if (!hasEnough || !user.GetBags().SubItemCount(item, heroes, kItemLogNone)) return kCampWarLacksCureItem;
        }
        return kCampWarOk;
    }

    // The ones that the player hasn't read yet.
    Reply OpenEvents(Player& player, int32_t newest) {
        if (const CampWarError error = Rules().CheckOpenCity(*player.user)) return WarRefusal(error);
        // A copy, so that the filtering below leaves the area's own list whole.
        std::vector<CampWarBigThing> things = Wars().WarOf(player.area).things;
        // Read before the filtering, from the front, where the newest stands. With events 9, 8 and
        // 7 and a client that knows 7, the answer is number 9 with events 9 and 8. An empty list
        // returns the client's own number.
        const int32_t number = things.empty() ? newest : static_cast<int32_t>(things.front().number);
        const auto isKnown = [newest](const CampWarBigThing& thing) {
            return static_cast<int32_t>(thing.number) <= newest;
        };
        things.erase(std::remove_if(things.begin(), things.end(), isKnown), things.end());
        return Reply(s2c_camp_war::kEvents, number, things);
    }
};

const FeatureEntry g_campWarCities("camp_war_cities", Make<CampWarCities>);

}  // namespace
}  // namespace localserver
