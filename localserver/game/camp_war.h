#pragma once

#include <array>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "common/protocol/camp_war.h"
#include "common/systems/camp_war/camp_war_camp.h"
#include "common/systems/camp_war/camp_war_city.h"
#include "common/systems/camp_war/camp_war_system.h"
#include "common/systems/camp_war/camp_war_user.h"
#include "localserver/realm/realm.h"
#include "localserver/realm/stored.h"

namespace localserver {

// A player's part in the war of an area. The teams continue to fight while the player is away.
struct WarMember {
    bool Serialize(QoPacket& packet);

    std::shared_ptr<CampWarUserData> record = std::make_shared<CampWarUserData>();
    uint8_t camp = 0;
    int32_t unpaidMerit = 0;    // earned while the player was away
    int32_t mealPower = 0;      // percent that a banquet gives to the teams
    uint32_t mealPowerEnd = 0;  // the teams that the player sends until then
};

// The war of one area. After it has been read, the teams of its players have no heroes yet.
struct AreaWar {
    bool Serialize(QoPacket& packet);

    CampWarCampData& CampOf(uint8_t camp) { return camps.at(camp - 1u); }

    CampWarMap map{CampWarSystem_Shared()->GetSettings()};
    std::array<CampWarCampData, kCamps> camps;
    std::vector<CampWarBigThing> things;  // the newest first
};

// What is on a player's screen and must be updated.
struct WarView {
    bool isMapOpen = false;
    int cityId = 0;  // 0 for none
    bool isWatching = false;
};

// The wars of all areas, which continue while nobody plays.
//
// Only the cities add and remove teams, and a member's own list follows their events. Code that changes something
// must call TellNews before it answers: it sends each player the news for them and for what is on their screen.
class CampWars : public Feature, public qo_lib::QoObject {
public:
    AreaWar& WarOf(const Area& area);  // its first visitor begins it
    // Among the events of the war, as PackCampEvent has it.
    void Note(const Area& area, const char* key, const std::string& name, uint8_t camp, int skill = 0, int cityId = 0);

    WarMember* Find(const Area& area, uint64_t roleId);
    WarMember& Enlist(const Area& area, uint64_t roleId, const std::string& name);
    WarMember& MemberOf(Player& player);
    std::vector<WarMember*> Rank(const Area& area, uint8_t camp);  // of the most merit first

    void Join(Player& player, uint8_t camp);           // 0 for none
    void AssignPosts(const Area& area, uint8_t camp);  // whenever somebody has joined, left or been promoted
    void GiveMerit(const Area& area, WarMember& member, int merit);
    void Contribute(const Area& area, WarMember& member, int amount);

    void MarkMember(uint64_t roleId) { m_changedMembers.insert(roleId); }
    void MarkCity(const Area& area, const CampWarCityData& city, bool isStateNew = false) {
        m_changedCities[{area.listedAs, city.GetId()}] |= isStateNew;
    }
    void TellNews();
    std::vector<Player*> PlayersOf(const Area& area, uint8_t camp) const;  // those who are in the game
    // the player's heroes and teams, camp and post
    void ShowOwn(Player& player);
    // the same, with the player's camp and the rankings
    void ShowCamps(Player& player);
    void ShowRankings(Player& player);
    Reply CampReply(const Player& player);
    static Reply CityReply(const Player& player, const CampWarCityData& city);

private:
    bool Start() override;
    void Keep(CGameUser& user, CStoredFields& fields) override;
    void Tick(uint32_t elapsedMs) override;
    void OnEnter(Player& player) override;
    void OnWholeUser(Player& player) override;
    void OnNewDay(Player& player) override;
    void OnLinkLost(Player& player) override { player.State<WarView>() = {}; }  // the client asks again after returning
    void BeginDay();
    void RenewKeys();

    void Begin(const Area& area, AreaWar& war);
    void Link(const Area& area, AreaWar& war);
    const Area* AreaOf(const CampWarCityData& city);
    const Area* AreaOf(const CampWarFightData& team);  // null for one of the system's
    static void Collect(AreaWar& war, CampWarCityData& city, uint32_t time);

    void ChangeName(Player& player, CGameUser& user);
    void CountMerit(Player& player, CGameUser& user, int32_t change);

    void OnCityState(CampWarCityData* city);
    void OnCityTeams(CampWarCityData* city);
    void OnConquest(CampWarCityData* city, const CampWarFightData* winner);
    void OnPlunder(int camp, const CampWarFightData* winner, CampWarCityData* city);
    void OnDismissal(const CampWarFightData* team);
    void OnActivity(const CampWarFightData* team, bool isDefending, int amount);

    Stored<AreaWar> m_wars{*this, "wars"};                    // by area
    Stored<WarMember> m_members{*this, "members"};            // by area and role
    std::map<std::pair<int16_t, int>, bool> m_changedCities;  // by area and city: whether its state has changed too
    std::set<uint64_t> m_changedMembers;
    uint32_t m_lastSecond = 0;
};

// A refusal of any request of the war.
Reply WarRefusal(CampWarError error);

// The made-up players of a new war, and a day's work of theirs.
void EnlistStandIns(CampWars& wars, const Area& area, const StandIns& people);
void ContributeAsStandIns(CampWars& wars, const Area& area);

}  // namespace localserver
