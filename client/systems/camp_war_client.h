#pragma once

#include <array>
#include <memory>
#include <vector>

#include "common/protocol/camp_war.h"
#include "common/systems/camp_war/camp_war_system.h"
#include "qo_lib/event.h"

class CGameCreature;

// What the windows of the camp war must show.
extern qo_lib::QoEventDefine CEV_CAMP_WAR;        // int ECampWarNews, int city or 0
extern qo_lib::QoEventDefine CEV_CAMP_WAR_ERROR;  // int CampWarError, which may also be good news

enum ECampWarNews : int {
    kCampNewsMap,        // all cities have arrived: the map has been opened
    kCampNewsCamp,       // the player has joined or left a camp, or has another post
    kCampNewsCamps,      // the camp's own record, or the rankings
    kCampNewsHeroes,     // the player's heroes, teams and income
    kCampNewsCity,       // a city's teams have arrived
    kCampNewsCityState,  // a city has another owner or state
    kCampNewsFight,      // the watched fight has continued
    kCampNewsResources,  // of the camp
    kCampNewsSkill,      // a camp skill makes its teams stronger
    kCampNewsPurse,      // the player's gold or diamonds have changed; only for the panels
    // These answer a request of the player. The windows open, or show what the player has received.
    kCampNewsOpenCity,
    kCampNewsOpenCapital,
    kCampNewsOpenDefence,
    kCampNewsOpenCure,
    kCampNewsOpenCourt,
    kCampNewsOpenEvents,
    kCampNewsWatch,
    kCampNewsReward,      // the day's, at the capital
    kCampNewsWeekReward,  // that of the player's post
    kCampNewsTeamSent,
    kCampNewsTeams,  // the player has recalled some teams
    kCampNewsCured,
    kCampNewsCourt,  // worship, banquet, donation or skill
};

// The camp war on the client: what the server has sent about it, and the player's requests.
//
// The map of cities exists as long as the system. Any message may replace a city's teams and the player's heroes, so
// the windows keep ids. A request about the open city is for the one that GetOpenCity returns.
class CGsCampWarMgrClt : public CGsCampWarMgr {
    QO_CLASS(CGsCampWarMgrClt)

public:
    bool Init(const qo_lib::QoIni& config) override;
    void Exit() override;

    const CampWarMap& GetMap() const { return *m_map; }
    const CampWarCityData* GetCityData(int cityId) const { return m_map->GetCityData(cityId); }
    const CampWarUserData& GetRecord() const { return *m_record; }  // the player's
    CampWarUserData& GetRecord() { return *m_record; }
    const CampWarCampData& GetCamp() const { return m_camp; }                         // the player's
    int GetCapital() const { return m_capital; }                                      // its city; 0 without a camp
    int GetOpenCity() const { return m_openCity; }                                    // 0 for none
    int GetOwnTeams() const { return m_ownTeams; }                                    // that the player has in it
    const CampWarCityRecord& GetWatchedFight() const { return m_watched; }            // with the front teams only
    const std::vector<CampWarBigThing>& GetBigThings() const { return m_bigThings; }  // the newest first
    const std::vector<CampWarTop10>& GetTop(uint8_t camp) const;                      // empty without a camp
    SCampWarIncome GetTodaysIncome() const;  // the camp's, with what its cities have earned since the last message
    bool GetWay(int cityId, std::vector<int>& way) const;  // from the capital, for one of the player's teams

    void Send_OpenPanel();
    void Send_ClosePanel();
    void Send_JoinCamp(uint8_t camp) const;
    void Send_OpenCity(int cityId);
    void Send_CloseCity();
    void Send_WatchCity() const;
    void Send_UnWatchCity() const;
    void Send_GetReward() const;
    void Send_SendHero(const LineUp& heroes) const;  // to the open city
    void Send_CallBackHero(int cityId, int serial = 0) const;
    void Send_OpenCure() const;
    void Send_CureHero(const std::vector<uint32_t>& heroIds, ECampCure payment) const;
    void Send_OpenDefence() const;
    void Send_OpenMainCity() const;
    void Send_OpenBigThing() const;
    void Send_GetWeekReward() const;
    void Send_ChangeCamp() const;
    void Send_Worship() const;
    void Send_OpenBanquet() const;
    void Send_EatBanquet(int meal) const;
    void Send_Donate(int which) const;
    void Send_OpenCourt() const;
    void Send_UseSkill(int skill, int cityId = 0) const;

private:
    void Event_CrePostEnterWorld(CGameCreature* creature);
    void Refused(int error) const;

    void RC_Init(CGameUser& user, uint8_t camp, int32_t fights, uint8_t post);
    void RC_OpenPanel(CGameUser&, const Rows<int16_t, SCampWarCityState>& cities);
    void RC_JoinCamp(CGameUser& user, uint8_t camp);
    void RC_OpenCity(CGameUser&, int32_t cityId);
    void RC_CampInfo(CGameUser&, int32_t capital, const CampWarCampData& camp);
    void RC_UserHeroInfo(CGameUser& user, Form<&SerializeOwnHeroes>&& told);
    void RC_GetReward(CGameUser& user);
    void RC_SendFight(CGameUser&, CampWarError error);
    void RC_CityInfo(CGameUser&, int32_t cityId, int32_t ownTeams, Form<&SerializeOpenCity>&& told);
    void RC_CityChangeState(CGameUser&, const SCampWarCityState& told);
    void RC_CityFightInfo(CGameUser&, Form<&CampWarCityRecord::SerializeFightInfo>&& told);
    void RC_OpenBigThing(CGameUser&, int32_t newest, const Rows<uint8_t, CampWarBigThing>& things);
    void RC_TopInfo(CGameUser&, CampWarRankings rankings);
    void RC_GetWeekReward(CGameUser& user);
    void RC_ChangeCamp(CGameUser& user);
    void RC_Worship(CGameUser&);
    void RC_OpenBanquet(CGameUser&);
    void RC_EatBanquet(CGameUser&, const std::array<uint32_t, 2>& days);
    void RC_Donate(CGameUser&, uint8_t donations);
    void RC_Resources(CGameUser&, uint32_t resources);
    void RC_UseSkill(CGameUser&, uint8_t error);
    void RC_NotifyUseSkill(CGameUser&, int32_t cityId, uint32_t endTime);
    template <ECampWarNews kNews>
    void RC_Answer(CGameUser&);

    std::unique_ptr<CampWarMap> m_map;
    std::shared_ptr<CampWarUserData> m_record;
    CampWarCampData m_camp;
    int m_capital = 0;
    int m_openCity = 0;
    int m_ownTeams = 0;
    CampWarCityRecord m_watched;
    int32_t m_newestThing = 0;
    std::vector<CampWarBigThing> m_bigThings;
    std::array<std::vector<CampWarTop10>, kCamps> m_tops;
};

CGsCampWarMgrClt* CampWarSystem();  // null without a world
