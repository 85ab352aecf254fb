#include "client/systems/camp_war_client.h"

#include <algorithm>
#include <utility>

#include "client/core/game_client.h"
#include "common/data/language.h"
#include "common/model/creature/creature_events.h"
#include "common/model/record/record_io.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/world.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGsCampWarMgrClt, CGsCampWarMgr, 0)

qo_lib::QoEventDefine CEV_CAMP_WAR("CampWar", "ii");
qo_lib::QoEventDefine CEV_CAMP_WAR_ERROR("CampWarError", "i");

namespace {

constexpr int16_t kNoReply = 0;
constexpr size_t kKeptThings = 10;

void Tell(ECampWarNews news, int cityId = 0) {
    Broadcast(CEV_CAMP_WAR, int{news}, cityId);
}

// The newest first.
bool CAMPWARBIGTHINGSORT(const CampWarBigThing& a, const CampWarBigThing& b) {
    return a.number > b.number;
}

}  // namespace

CGsCampWarMgrClt* CampWarSystem() {
    return FindSystem<CGsCampWarMgrClt>(kCampWarSystemName);
}

bool CGsCampWarMgrClt::Init(const qo_lib::QoIni& config) {
    using Self = CGsCampWarMgrClt;
    using namespace s2c_camp_war;
    static const Command<Self> kCommands[] = {
        {kOwn, &Self::RC_Init, "s2c_campwar_init"},
        {kOpened, &Self::RC_OpenPanel, "s2c_campwar_open_panel_back"},
        {kJoined, &Self::RC_JoinCamp, "s2c_campwar_join_camp_back"},
        {kCityOpened, &Self::RC_OpenCity, "s2c_campwar_open_city_back"},
        {kWatching, &Self::RC_Answer<kCampNewsWatch>, "s2c_campwar_watch_fight_back"},
        {kCamp, &Self::RC_CampInfo, "s2c_campwar_camp_info"},
        {kOwnHeroes, &Self::RC_UserHeroInfo, "s2c_campwar_user_hero_info"},
        {kRewardTaken, &Self::RC_GetReward, "s2c_campwar_get_reward_back"},
        {kTeamSent, &Self::RC_SendFight, "s2c_campwar_send_fight_back"},
        {kTeamCalledBack, &Self::RC_Answer<kCampNewsTeams>, "s2c_campwar_callback_fight_back"},
        {kCity, &Self::RC_CityInfo, "s2c_campwar_update_city_info"},
        {kCityChanged, &Self::RC_CityChangeState, "s2c_campwar_city_change_state"},
        {kFight, &Self::RC_CityFightInfo, "s2c_campwar_city_fight_info"},
        {kCureOpened, &Self::RC_Answer<kCampNewsOpenCure>, "s2c_campwar_open_cure_back"},
        {kCured, &Self::RC_Answer<kCampNewsCured>, "s2c_campwar_cure_hero_back"},
        {kDefenceOpened, &Self::RC_Answer<kCampNewsOpenDefence>, "s2c_campwar_open_defence_back"},
        {kCapitalOpened, &Self::RC_Answer<kCampNewsOpenCapital>, "s2c_campwar_open_main_city_back"},
        {kEvents, &Self::RC_OpenBigThing, "s2c_campwar_open_big_thing_back"},
        {kRankings, &Self::RC_TopInfo, "s2c_campwar_top_info"},
        {kWeekRewardTaken, &Self::RC_GetWeekReward, "s2c_campwar_get_week_reward_back"},
        {kCampLeft, &Self::RC_ChangeCamp, "s2c_campwar_change_camp_back"},
        {kWorshipped, &Self::RC_Worship, "s2c_campwar_worship_back"},
        {kBanquetOpened, &Self::RC_OpenBanquet, "s2c_campwar_open_banquet_back"},
        {kEaten, &Self::RC_EatBanquet, "s2c_campwar_eat_banquet_back"},
        {kDonated, &Self::RC_Donate, "s2c_campwar_donate_back"},
        {kCourtOpened, &Self::RC_Answer<kCampNewsOpenCourt>, "s2c_campwar_open_court_back"},
        {kResources, &Self::RC_Resources, "s2c_campwar_update_resources"},
        {kSkillUsed, &Self::RC_UseSkill, "s2c_campwar_use_skill_back"},
        {kSkillNoticed, &Self::RC_NotifyUseSkill, "s2c_campwar_notify_use_skill"},
    };
    if (!CGsCampWarMgr::Init(config)) return false;
    m_map = std::make_unique<CampWarMap>(GetSettings());
    m_record = std::make_shared<CampWarUserData>();
    RegisterCmd(this, kCommands);
    Listen(EVENT_CRE_ENTERWORLD, this, &Self::Event_CrePostEnterWorld);
    return true;
}

void CGsCampWarMgrClt::Exit() {
    m_map.reset();
}

// Another server has another war.
void CGsCampWarMgrClt::Event_CrePostEnterWorld(CGameCreature* creature) {
    CGameUser* user = ObjectCast<CGameUser>(creature);
    if (!user) return;
    m_record = std::make_shared<CampWarUserData>();
    user->campWar.record = m_record;
    m_camp = {};
    m_capital = m_openCity = 0;
    m_newestThing = 0;
    m_bigThings.clear();
    m_tops = {};
}

const std::vector<CampWarTop10>& CGsCampWarMgrClt::GetTop(uint8_t camp) const {
    static const std::vector<CampWarTop10> kNobody;
    return camp >= 1 && camp <= kCamps ? m_tops[camp - 1] : kNobody;
}

SCampWarIncome CGsCampWarMgrClt::GetTodaysIncome() const {
    SCampWarIncome income = m_camp.today;
    for (const auto& city : m_map->Cities()) {
        if (GetUser() && city->camp == GetUser()->campWar.camp) {
            income.Of(city->GetInfo().rewardType) += static_cast<uint32_t>(city->GetIncome(GetServerTime()));
        }
    }
    return income;
}

bool CGsCampWarMgrClt::GetWay(int cityId, std::vector<int>& way) const {
    return GetUser() && m_map->GetWay(m_capital, cityId, GetUser()->campWar.camp, way);
}

// The requests.

template <class... Fields>
void CGsCampWarMgrClt::Send(int16_t id, int16_t replyId, Fields... fields) const {
    if (GetUser()) App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), id), std::move(fields)...), replyId);
}

void CGsCampWarMgrClt::Send_OpenPanel() {
    m_openCity = 0;
    Send(c2s_camp_war::kOpen, s2c_camp_war::kOpened);
}
void CGsCampWarMgrClt::Send_ClosePanel() {
    m_openCity = 0;
    Send(c2s_camp_war::kClose, kNoReply);
}
void CGsCampWarMgrClt::Send_JoinCamp(uint8_t camp) const {
    Send(c2s_camp_war::kJoin, s2c_camp_war::kJoined, camp);
}
void CGsCampWarMgrClt::Send_OpenCity(int cityId) {
    m_openCity = cityId;
    Send(c2s_camp_war::kOpenCity, s2c_camp_war::kCityOpened, int32_t{cityId});
}
void CGsCampWarMgrClt::Send_CloseCity() {
    m_openCity = 0;
    Send(c2s_camp_war::kCloseCity, kNoReply);
}
void CGsCampWarMgrClt::Send_WatchCity() const {
    Send(c2s_camp_war::kWatch, s2c_camp_war::kWatching);
}
void CGsCampWarMgrClt::Send_UnWatchCity() const {
    Send(c2s_camp_war::kUnwatch, kNoReply);
}
void CGsCampWarMgrClt::Send_GetReward() const {
    Send(c2s_camp_war::kTakeReward, s2c_camp_war::kRewardTaken);
}

void CGsCampWarMgrClt::Send_SendHero(const LineUp& heroes) const {
    const CampWarCityData* city = GetCityData(m_openCity);
    if (!city || !GetUser()) return;
    SCampWarTeam team;
    team.cityId = m_openCity;
    team.side = city->camp == GetUser()->campWar.camp ? SCampWarTeam::kToDefend : SCampWarTeam::kToAttack;
    team.heroes = heroes;
    GetWay(m_openCity, team.way);
    Send(c2s_camp_war::kSendTeam, s2c_camp_war::kTeamSent, team);
}

void CGsCampWarMgrClt::Send_CallBackHero(int cityId, int serial) const {
    Send(c2s_camp_war::kCallBackTeam, s2c_camp_war::kTeamCalledBack, int32_t{cityId}, int32_t{serial});
}
void CGsCampWarMgrClt::Send_OpenCure() const {
    Send(c2s_camp_war::kOpenCure, s2c_camp_war::kCureOpened);
}

void CGsCampWarMgrClt::Send_CureHero(const std::vector<uint32_t>& heroIds, ECampCure payment) const {
    constexpr size_t kMost = UINT8_MAX;
    if (heroIds.empty()) return;
    const auto end = heroIds.begin() + static_cast<ptrdiff_t>(std::min(heroIds.size(), kMost));
    Send(c2s_camp_war::kCure, s2c_camp_war::kCured, SCampCure{payment, {heroIds.begin(), end}});
}

void CGsCampWarMgrClt::Send_OpenDefence() const {
    Send(c2s_camp_war::kOpenDefence, s2c_camp_war::kDefenceOpened);
}
void CGsCampWarMgrClt::Send_OpenMainCity() const {
    Send(c2s_camp_war::kOpenCapital, s2c_camp_war::kCapitalOpened);
}
void CGsCampWarMgrClt::Send_OpenBigThing() const {
    Send(c2s_camp_war::kOpenEvents, s2c_camp_war::kEvents, m_newestThing);
}
void CGsCampWarMgrClt::Send_GetWeekReward() const {
    Send(c2s_camp_war::kTakeWeekReward, s2c_camp_war::kWeekRewardTaken);
}
void CGsCampWarMgrClt::Send_ChangeCamp() const {
    Send(c2s_camp_war::kLeaveCamp, s2c_camp_war::kCampLeft);
}
void CGsCampWarMgrClt::Send_Worship() const {
    Send(c2s_camp_war::kWorship, s2c_camp_war::kWorshipped);
}
void CGsCampWarMgrClt::Send_OpenBanquet() const {
    Send(c2s_camp_war::kOpenBanquet, s2c_camp_war::kBanquetOpened);
}
void CGsCampWarMgrClt::Send_EatBanquet(int meal) const {
    Send(c2s_camp_war::kEat, s2c_camp_war::kEaten, int32_t{meal});
}
void CGsCampWarMgrClt::Send_Donate(int which) const {
    Send(c2s_camp_war::kDonate, s2c_camp_war::kDonated, int32_t{which});
}
void CGsCampWarMgrClt::Send_OpenCourt() const {
    Send(c2s_camp_war::kOpenCourt, s2c_camp_war::kCourtOpened);
}
void CGsCampWarMgrClt::Send_UseSkill(int skill, int cityId) const {
    Send(c2s_camp_war::kUseSkill, s2c_camp_war::kSkillUsed, int32_t{skill}, int32_t{cityId});
}

// Messages from the server.

template <ECampWarNews kNews>
int CGsCampWarMgrClt::RC_Answer(QoPacket&) {
    if (GetUser()) Tell(kNews);
    return kHandled;
}

int CGsCampWarMgrClt::RC_Init(QoPacket& in) {
    uint8_t camp = 0;
    int32_t fights = 0;
    uint8_t post = 0;
    if ((in << camp << fights << post).IsError() || !GetUser()) return kUnreadable;
    GetUser()->campWar.camp = camp;
    m_record->fightCount = fights;
    m_record->post = post;
    GetUser()->GetHeroes().RefreshBonuses();
    Tell(kCampNewsCamp);
    return kHandled;
}

// What is known of the city's teams stays.
int CGsCampWarMgrClt::ReadState(QoPacket& in, std::map<int, CampWarCityRecord>& states) const {
    int32_t cityId = 0;
    in << cityId;
    CampWarCityRecord& told = states[cityId];
    if (const CampWarCityData* city = GetCityData(cityId)) told = *city;
    told.SerializeBase(in);
    in << told.state;
    return cityId;
}

void CGsCampWarMgrClt::TakeStates(std::map<int, CampWarCityRecord> states) const {
    for (auto& [cityId, told] : states) {
        if (CampWarCityData* city = m_map->GetCityData(cityId)) city->Take(std::move(told));
    }
}

int CGsCampWarMgrClt::RC_OpenPanel(QoPacket& in) {
    int16_t count = 0;
    in << count;
    std::map<int, CampWarCityRecord> states;
    for (int i = 0; i < count && !in.IsError(); ++i) ReadState(in, states);
    if (in.IsError() || !GetUser()) return kUnreadable;
    TakeStates(std::move(states));
    Tell(kCampNewsMap);
    return kHandled;
}

int CGsCampWarMgrClt::RC_JoinCamp(QoPacket& in) {
    uint8_t camp = 0;
    if (!in.ReadByte(camp) || !GetUser()) return kUnreadable;
    GetUser()->campWar.camp = camp;
    GetUser()->GetHeroes().RefreshBonuses();
    Tell(kCampNewsCamp);
    return kHandled;
}

// A late message is about a city that the player isn't looking at any more.
int CGsCampWarMgrClt::RC_OpenCity(QoPacket& in) {
    int32_t cityId = 0;
    if (!in.ReadInt(cityId)) return kUnreadable;
    if (GetUser() && cityId == m_openCity && GetCityData(cityId)) Tell(kCampNewsOpenCity, cityId);
    return kHandled;
}

int CGsCampWarMgrClt::RC_CampInfo(QoPacket& in) {
    int32_t capital = 0;
    CampWarCampData camp;
    if (!camp.Serialize(in << capital) || !GetUser()) return kUnreadable;
    m_capital = capital;
    m_camp = camp;
    Tell(kCampNewsCamps);
    return kHandled;
}

int CGsCampWarMgrClt::RC_UserHeroInfo(QoPacket& in) {
    CampWarUserData read;
    read.Serialize(in, 5);
    if (!read.SerializeHero(in) || !GetUser()) return kUnreadable;
    read.userId = GetUser()->GetDbId();
    const bool isPromoted = read.post != m_record->post;
    *m_record = std::move(read);
    if (isPromoted) GetUser()->GetHeroes().RefreshBonuses();
    Tell(kCampNewsHeroes);
    return kHandled;
}

int CGsCampWarMgrClt::RC_GetReward(QoPacket&) {
    if (!GetUser()) return kHandled;
    m_record->collectionDay = GetNowDay(0);
    GetUser()->SysMsg(LanStringFind("CAMP_WAR_TIP_42"), kSysMsgTipBox);
    Tell(kCampNewsReward);
    return kHandled;
}

// Most answers have no code, so one that has may refuse any of the requests.
void CGsCampWarMgrClt::Refused(int error) const {
    App()->Link().AwaitedReplies().AnswerAll(static_cast<int16_t>(GetIndex()));
    Broadcast(CEV_CAMP_WAR_ERROR, error);
}

int CGsCampWarMgrClt::RC_SendFight(QoPacket& in) {
    int32_t error = 0;
    if (!in.ReadInt(error)) return kUnreadable;
    if (!GetUser()) return kHandled;
    if (error == kCampWarOk) {
        Tell(kCampNewsTeamSent);
    } else {
        Refused(error);
    }
    return kHandled;
}

int CGsCampWarMgrClt::RC_CityInfo(QoPacket& in) {
    int32_t cityId = 0;
    int32_t ownTeams = 0;
    in << cityId << ownTeams;
    CampWarCityRecord told;
    told.SerializeBase(in);
    told.SerializeTeam(in);
    if ((in << told.safeUntil).IsError() || !GetUser()) return kUnreadable;
    CampWarCityData* city = m_map->GetCityData(cityId);
    if (!city) return kHandled;
    city->Take(std::move(told));
    if (cityId == m_openCity) m_ownTeams = ownTeams;
    Tell(kCampNewsCity, cityId);
    return kHandled;
}

int CGsCampWarMgrClt::RC_CityChangeState(QoPacket& in) {
    std::map<int, CampWarCityRecord> state;
    const int cityId = ReadState(in, state);
    if (in.IsError() || !GetUser()) return kUnreadable;
    TakeStates(std::move(state));
    if (!GetCityData(cityId)) return kHandled;
    if (cityId == m_openCity) Send_OpenCity(cityId);
    Tell(kCampNewsCityState, cityId);
    return kHandled;
}

int CGsCampWarMgrClt::RC_CityFightInfo(QoPacket& in) {
    CampWarCityRecord told;
    if (!told.SerializeFightInfo(in) || !GetUser()) return kUnreadable;
    m_watched = std::move(told);
    Tell(kCampNewsFight);
    return kHandled;
}

int CGsCampWarMgrClt::RC_OpenBigThing(QoPacket& in) {
    int32_t newest = 0;
    std::vector<CampWarBigThing> things;
    SerializeList<uint8_t>(in << newest, things);
    if (in.IsError() || !GetUser()) return kUnreadable;
    m_newestThing = newest;
    for (const CampWarBigThing& thing : things) {
        const auto isKnown = [&](const CampWarBigThing& old) { return old.number == thing.number; };
        if (std::any_of(m_bigThings.begin(), m_bigThings.end(), isKnown)) continue;
        m_bigThings.push_back({thing.number, thing.time, TellCampEvent(thing.text)});
    }
    std::sort(m_bigThings.begin(), m_bigThings.end(), CAMPWARBIGTHINGSORT);
    if (m_bigThings.size() > kKeptThings) m_bigThings.resize(kKeptThings);
    Tell(kCampNewsOpenEvents);
    return kHandled;
}

int CGsCampWarMgrClt::RC_TopInfo(QoPacket& in) {
    std::array<std::vector<CampWarTop10>, kCamps> tops;
    for (auto& top : tops) SerializeList<uint8_t>(in, top);
    if (in.IsError() || !GetUser()) return kUnreadable;
    for (auto& top : tops) top.resize(std::min<size_t>(top.size(), CampWarTop10::kRows));
    m_tops = std::move(tops);
    Tell(kCampNewsCamps);
    return kHandled;
}

int CGsCampWarMgrClt::RC_GetWeekReward(QoPacket&) {
    if (!GetUser()) return kHandled;
    m_record->weeklyRewardWeek = GetWeek(1, 0);
    GetUser()->SysMsg(LanStringFind("CAMP_WAR_TIP_42"), kSysMsgTipBox);
    Tell(kCampNewsWeekReward);
    return kHandled;
}

int CGsCampWarMgrClt::RC_ChangeCamp(QoPacket&) {
    if (!GetUser()) return kHandled;
    GetUser()->campWar.camp = 0;
    GetUser()->GetHeroes().RefreshBonuses();
    Tell(kCampNewsCamp);
    return kHandled;
}

int CGsCampWarMgrClt::RC_Worship(QoPacket&) {
    if (!GetUser()) return kHandled;
    m_record->worshipDay = GetNowDay(0);
    Broadcast(CEV_CAMP_WAR_ERROR, int{kCampWarWorshipped});
    Tell(kCampNewsCourt);
    return kHandled;
}

int CGsCampWarMgrClt::RC_OpenBanquet(QoPacket&) {
    if (!GetUser()) return kHandled;
    m_camp.banquetDay = GetNowDay(0);
    m_camp.banquetTime = GetServerTime();
    Tell(kCampNewsCourt);
    return kHandled;
}

int CGsCampWarMgrClt::RC_EatBanquet(QoPacket& in) {
    std::array<uint32_t, 2> days{};
    if ((in << days).IsError() || !GetUser()) return kUnreadable;
    m_record->banquetDays = days;
    Tell(kCampNewsCourt);
    return kHandled;
}

int CGsCampWarMgrClt::RC_Donate(QoPacket& in) {
    uint8_t donations = 0;
    if (!in.ReadByte(donations) || !GetUser()) return kUnreadable;
    m_record->donations = donations;
    Broadcast(CEV_CAMP_WAR_ERROR, int{kCampWarDonated});
    Tell(kCampNewsCourt);
    return kHandled;
}

int CGsCampWarMgrClt::RC_Resources(QoPacket& in) {
    uint32_t resources = 0;
    if (!in.ReadUint(resources) || !GetUser()) return kUnreadable;
    m_camp.resources = resources;
    Tell(kCampNewsResources);
    return kHandled;
}

int CGsCampWarMgrClt::RC_UseSkill(QoPacket& in) {
    uint8_t error = 0;
    if (!in.ReadByte(error) || !GetUser()) return kUnreadable;
    if (error == kCampWarOk) {
        Tell(kCampNewsCourt);
        Broadcast(CEV_CAMP_WAR_ERROR, int{kCampWarSkillUsed});
    } else {
        Refused(error);
    }
    return kHandled;
}

int CGsCampWarMgrClt::RC_NotifyUseSkill(QoPacket& in) {
    int32_t cityId = 0;
    uint32_t endTime = 0;
    if ((in << cityId << endTime).IsError() || !GetUser()) return kUnreadable;
    m_camp.skillEndTime = endTime;
    Tell(kCampNewsSkill);
    return kHandled;
}
