#pragma once

#include <array>
#include <map>
#include <memory>
#include <vector>

#include "common/protocol/camp_war.h"
#include "common/systems/camp_war/camp_war_camp.h"
#include "common/systems/camp_war/camp_war_city.h"
#include "common/systems/camp_war/camp_war_system.h"
#include "common/systems/camp_war/camp_war_user.h"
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
    template <class... Fields>
    void Send(int16_t id, int16_t replyId, Fields... fields) const;
    int ReadState(qo_lib::QoPacket& in, std::map<int, CampWarCityRecord>& states) const;
    void TakeStates(std::map<int, CampWarCityRecord> states) const;

    void Event_CrePostEnterWorld(CGameCreature* creature);
    void Refused(int error) const;

    int RC_Init(qo_lib::QoPacket& in);
    int RC_OpenPanel(qo_lib::QoPacket& in);
    int RC_JoinCamp(qo_lib::QoPacket& in);
    int RC_OpenCity(qo_lib::QoPacket& in);
    int RC_CampInfo(qo_lib::QoPacket& in);
    int RC_UserHeroInfo(qo_lib::QoPacket& in);
    int RC_GetReward(qo_lib::QoPacket& in);
    int RC_SendFight(qo_lib::QoPacket& in);
    int RC_CityInfo(qo_lib::QoPacket& in);
    int RC_CityChangeState(qo_lib::QoPacket& in);
    int RC_CityFightInfo(qo_lib::QoPacket& in);
    int RC_OpenBigThing(qo_lib::QoPacket& in);
    int RC_TopInfo(qo_lib::QoPacket& in);
    int RC_GetWeekReward(qo_lib::QoPacket& in);
    int RC_ChangeCamp(qo_lib::QoPacket& in);
    int RC_Worship(qo_lib::QoPacket& in);
    int RC_OpenBanquet(qo_lib::QoPacket& in);
    int RC_EatBanquet(qo_lib::QoPacket& in);
    int RC_Donate(qo_lib::QoPacket& in);
    int RC_Resources(qo_lib::QoPacket& in);
    int RC_UseSkill(qo_lib::QoPacket& in);
    int RC_NotifyUseSkill(qo_lib::QoPacket& in);
    template <ECampWarNews kNews>
    int RC_Answer(qo_lib::QoPacket& in);  // without a payload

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
