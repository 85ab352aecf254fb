/*
 * Keeps the client's picture of the camp war: the map of cities, the player's record, the camp's
 * record, the rankings and the recent events. Requests go out through the Send_ methods, and most
 * change nothing here except which city is open. The RC_ handlers store what the server answers
 * and then broadcast CEV_CAMP_WAR with the kind of news, so listeners read the new state through
 * the getters. Refusals and some successes go out as CEV_CAMP_WAR_ERROR. Entering a world replaces
 * the player's record and clears the camp's data, while the map object stays until Exit.
 */
#include "client/systems/camp_war_client.h"

#include <algorithm>
#include <utility>

#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "common/data/language.h"
#include "common/model/creature/creature_events.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGsCampWarMgrClt, CGsCampWarMgr, 0)

qo_lib::QoEventDefine CEV_CAMP_WAR("CampWar", "ii");
qo_lib::QoEventDefine CEV_CAMP_WAR_ERROR("CampWarError", "i");

namespace {

constexpr size_t kKeptThings = 10;

// The event is declared with two ints, so the news is converted explicitly. City 0 means that the
// news is not about one particular city.
void Tell(ECampWarNews news, int cityId = 0) {
    Broadcast(CEV_CAMP_WAR, int{news}, cityId);
}

// The newest first.
bool CAMPWARBIGTHINGSORT(const CampWarBigThing& a, const CampWarBigThing& b) {
    // The comparison is strict, as std::sort requires: 12 comes before 11, and equal numbers count
    // as equivalent.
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
    // The handlers write through m_map and m_record without a check, so both must exist before the
    // commands are registered.
    m_record = std::make_shared<CampWarUserData>();
    RegisterCmd(this, kCommands);
    Listen(EVENT_CRE_ENTERWORLD, this, &Self::Event_CrePostEnterWorld);
    return true;
}

// GetMap and GetCityData dereference m_map, so nothing may call them after this.
void CGsCampWarMgrClt::Exit() {
    m_map.reset();
}

// Another server has another war.
void CGsCampWarMgrClt::Event_CrePostEnterWorld(CGameCreature* creature) {
    // The event is raised for creatures, and those that are not a user are ignored.
    CGameUser* user = ObjectCast<CGameUser>(creature);
    if (!user) return;
    // The user and this system share one record, so whatever a handler later writes through
    // m_record is seen in user->campWar.record too. A new object, instead of a cleared one, leaves
    // the old data alone for anyone who still holds it.
    m_record = std::make_shared<CampWarUserData>();
    user->campWar.record = m_record;
    m_camp = {};
    m_capital = m_openCity = 0;
    // This number belongs to the list cleared below it. If it stayed, the next Send_OpenBigThing
    // would name an event of the former world.
    m_newestThing = 0;
    m_bigThings.clear();
    m_tops = {};
}

const std::vector<CampWarTop10>& CGsCampWarMgrClt::GetTop(uint8_t camp) const {
    static const std::vector<CampWarTop10> kNobody;
    // Camps count from 1 and the array from 0, so camp 2 reads m_tops[1]. Camp 0, or one above
    // kCamps, gets the static empty list, which keeps the returned reference valid.
    return camp >= 1 && camp <= kCamps ? m_tops[camp - 1] : kNobody;
}

SCampWarIncome CGsCampWarMgrClt::GetTodaysIncome() const {
    // This is a copy, so the cities' income is added afresh at each call and never piles up in
    // m_camp.today.
    SCampWarIncome income = m_camp.today;
    for (const auto& city : m_map->Cities()) {
        if (GetUser() && city->camp == GetUser()->campWar.camp) {
            income.Of(city->GetInfo().rewardType) += static_cast<uint32_t>(city->GetIncome(GetServerTime()));
        }
    }
    return income;
}

bool CGsCampWarMgrClt::GetWay(int cityId, std::vector<int>& way) const {
    // Without a user the answer is false and way is left as it was.
    return GetUser() && m_map->GetWay(m_capital, cityId, GetUser()->campWar.camp, way);
}

// The requests.

void CGsCampWarMgrClt::Send_OpenPanel() {
    // With no city open, a late answer to an earlier Send_OpenCity is ignored by RC_OpenCity.
    m_openCity = 0;
    Ask(c2s_camp_war::kOpen);
}
void CGsCampWarMgrClt::Send_ClosePanel() {
    m_openCity = 0;
    Ask(c2s_camp_war::kClose);
}
void CGsCampWarMgrClt::Send_JoinCamp(uint8_t camp) const {
    Ask(c2s_camp_war::kJoin, camp);
}
void CGsCampWarMgrClt::Send_OpenCity(int cityId) {
    // RC_OpenCity accepts only the city stored here. If the player opens city 5 and then city 7,
    // the answer for 5 is dropped and the one for 7 is shown.
    m_openCity = cityId;
    Ask(c2s_camp_war::kOpenCity, cityId);
}
void CGsCampWarMgrClt::Send_CloseCity() {
    m_openCity = 0;
    Ask(c2s_camp_war::kCloseCity);
}
void CGsCampWarMgrClt::Send_WatchCity() const {
    Ask(c2s_camp_war::kWatch);
}
void CGsCampWarMgrClt::Send_UnWatchCity() const {
    Ask(c2s_camp_war::kUnwatch);
}
void CGsCampWarMgrClt::Send_GetReward() const {
    Ask(c2s_camp_war::kTakeReward);
}

void CGsCampWarMgrClt::Send_SendHero(const LineUp& heroes) const {
    // The team goes to the open city, so nothing is sent when the map does not know that city or
    // there is no user.
    const CampWarCityData* city = GetCityData(m_openCity);
    if (!city || !GetUser()) return;
    SCampWarTeam team;
    team.cityId = m_openCity;
    // The side is not the caller's choice: a city of the player's own camp is defended, and any
    // other is attacked.
    team.side = city->camp == GetUser()->campWar.camp ? SCampWarTeam::kToDefend : SCampWarTeam::kToAttack;
    team.heroes = heroes;
    GetWay(m_openCity, team.way);
    Ask(c2s_camp_war::kSendTeam, team);
}

void CGsCampWarMgrClt::Send_CallBackHero(int cityId, int serial) const {
    Ask(c2s_camp_war::kCallBackTeam, cityId, serial);
}
void CGsCampWarMgrClt::Send_OpenCure() const {
    Ask(c2s_camp_war::kOpenCure);
}

void CGsCampWarMgrClt::Send_CureHero(const std::vector<uint32_t>& heroIds, ECampCure payment) const {
    constexpr size_t kMost = UINT8_MAX;
    if (heroIds.empty()) return;
    // One request names at most 255 heroes. Of 300 ids the first 255 are sent and the other 45 are
    // left out, so a caller with more must ask again.
    const auto end = heroIds.begin() + static_cast<ptrdiff_t>(std::min(heroIds.size(), kMost));
    Ask(c2s_camp_war::kCure, SCampCure{payment, {heroIds.begin(), end}});
}

void CGsCampWarMgrClt::Send_OpenDefence() const {
    Ask(c2s_camp_war::kOpenDefence);
}
void CGsCampWarMgrClt::Send_OpenMainCity() const {
    Ask(c2s_camp_war::kOpenCapital);
}
void CGsCampWarMgrClt::Send_OpenBigThing() const {
    // The number comes from the last RC_OpenBigThing and is 0 until the first answer after
    // entering a world.
    Ask(c2s_camp_war::kOpenEvents, m_newestThing);
}
void CGsCampWarMgrClt::Send_GetWeekReward() const {
    Ask(c2s_camp_war::kTakeWeekReward);
}
void CGsCampWarMgrClt::Send_ChangeCamp() const {
    Ask(c2s_camp_war::kLeaveCamp);
}
void CGsCampWarMgrClt::Send_Worship() const {
    Ask(c2s_camp_war::kWorship);
}
void CGsCampWarMgrClt::Send_OpenBanquet() const {
    Ask(c2s_camp_war::kOpenBanquet);
}
void CGsCampWarMgrClt::Send_EatBanquet(int meal) const {
    Ask(c2s_camp_war::kEat, meal);
}
void CGsCampWarMgrClt::Send_Donate(int which) const {
    Ask(c2s_camp_war::kDonate, which);
}
void CGsCampWarMgrClt::Send_OpenCourt() const {
    Ask(c2s_camp_war::kOpenCourt);
}
void CGsCampWarMgrClt::Send_UseSkill(int skill, int cityId) const {
    Ask(c2s_camp_war::kUseSkill, skill, cityId);
}

// Messages from the server.

template <ECampWarNews kNews>
void CGsCampWarMgrClt::RC_Answer(CGameUser&) {
    // Serves the answers that carry no data. The command table in Init fixes the news for each of
    // them as the template argument.
    Tell(kNews);
}

// Camp and post are stored before the bonuses are refreshed and the news goes out, so both find
// the new values.
void CGsCampWarMgrClt::RC_Init(CGameUser& user, uint8_t camp, int32_t fights, uint8_t post) {
    user.campWar.camp = camp;
    m_record->fightCount = fights;
    m_record->post = post;
    user.GetHeroes().RefreshBonuses();
    Tell(kCampNewsCamp);
}

// What is known of the cities' teams stays.
void CGsCampWarMgrClt::RC_OpenPanel(CGameUser&, const Rows<int16_t, SCampWarCityState>& cities) {
    for (const SCampWarCityState& told : cities) {
        // The assignment goes through a CampWarCityBase pointer and so replaces only that part of
        // the city. Cities that the map does not know are skipped.
        if (CampWarCityBase* city = m_map->GetCityData(told.cityId)) *city = told.city;
    }
    Tell(kCampNewsMap);
}

void CGsCampWarMgrClt::RC_JoinCamp(CGameUser& user, uint8_t camp) {
    user.campWar.camp = camp;
    user.GetHeroes().RefreshBonuses();
    Tell(kCampNewsCamp);
}

// A late message is about a city that the player isn't looking at any more.
void CGsCampWarMgrClt::RC_OpenCity(CGameUser&, int32_t cityId) {
    if (cityId == m_openCity && GetCityData(cityId)) Tell(kCampNewsOpenCity, cityId);
}

void CGsCampWarMgrClt::RC_CampInfo(CGameUser&, int32_t capital, const CampWarCampData& camp) {
    // GetWay starts from this city, so ways follow the capital that was told last.
    m_capital = capital;
    m_camp = camp;
    Tell(kCampNewsCamps);
}

void CGsCampWarMgrClt::RC_UserHeroInfo(CGameUser& user, Form<&SerializeOwnHeroes>&& told) {
    // The message is read into a record of its own, so one that cannot be read leaves the present
    // data untouched.
    CampWarUserData record;
    if (!told.Read(record)) return;
    // The whole record is replaced below, so the id is filled in from the user first.
    record.userId = user.GetDbId();
    // This must be compared before the assignment overwrites the old post. Any difference counts,
    // a lower post too. The assignment fills the shared object and keeps the pointer, so the user
    // sees the new record as well.
    const bool isPromoted = record.post != m_record->post;
    *m_record = std::move(record);
    if (isPromoted) user.GetHeroes().RefreshBonuses();
    Tell(kCampNewsHeroes);
}

void CGsCampWarMgrClt::RC_GetReward(CGameUser& user) {
    // The answer carries no date, so the client notes the current day itself.
    m_record->collectionDay = GetNowDay(0);
    user.SysMsg(LanStringFind("CAMP_WAR_TIP_42"), kSysMsgTipBox);
    Tell(kCampNewsReward);
}

// Most answers have no code, so one that has may refuse any of the requests.
void CGsCampWarMgrClt::Refused(int error) const {
    // All waits of this system end here, because the refusal does not say which request it belongs
    // to.
    App()->Link().AwaitedReplies().AnswerAll(static_cast<int16_t>(GetIndex()));
    Broadcast(CEV_CAMP_WAR_ERROR, error);
}

void CGsCampWarMgrClt::RC_SendFight(CGameUser&, CampWarError error) {
    if (error != kCampWarOk) return Refused(error);
    Tell(kCampNewsTeamSent);
}

void CGsCampWarMgrClt::RC_CityInfo(CGameUser&, int32_t cityId, int32_t ownTeams, Form<&SerializeOpenCity>&& told) {
    CampWarCityRecord record;
    CampWarCityData* city = m_map->GetCityData(cityId);
    // An unreadable message or an unknown city changes nothing and is not announced.
    if (!told.Read(record) || !city) return;
    city->Take(std::move(record));
    // There is a single count, for the open city. A message about another city still updates that
    // city's teams but must not touch the count.
    if (cityId == m_openCity) m_ownTeams = ownTeams;
    Tell(kCampNewsCity, cityId);
}

void CGsCampWarMgrClt::RC_CityChangeState(CGameUser&, const SCampWarCityState& told) {
    CampWarCityBase* city = m_map->GetCityData(told.cityId);
    if (!city) return;
    *city = told.city;
    // The message brings the city's state but no teams, so an update is requested for the city
    // that the player is looking at. Other cities only get their new state.
    if (told.cityId == m_openCity) Ask(c2s_camp_war::kUpdateCity, told.cityId);
    Tell(kCampNewsCityState, told.cityId);
}

void CGsCampWarMgrClt::RC_CityFightInfo(CGameUser&, Form<&CampWarCityRecord::SerializeFightInfo>&& told) {
    CampWarCityRecord record;
    if (!told.Read(record)) return;
    // The watched fight is replaced as a whole, and only after the message has been read
    // completely.
    m_watched = std::move(record);
    Tell(kCampNewsFight);
}

void CGsCampWarMgrClt::RC_OpenBigThing(CGameUser&, int32_t newest, const Rows<uint8_t, CampWarBigThing>& things) {
    m_newestThing = newest;
    for (const CampWarBigThing& thing : things) {
        const auto isKnown = [&](const CampWarBigThing& old) { return old.number == thing.number; };
        // Events may arrive again, and the number decides whether one is already in the list. A
        // known one keeps its stored text.
        if (std::any_of(m_bigThings.begin(), m_bigThings.end(), isKnown)) continue;
        m_bigThings.push_back({thing.number, thing.time, TellCampEvent(thing.text)});
    }
    std::sort(m_bigThings.begin(), m_bigThings.end(), CAMPWARBIGTHINGSORT);
    // Cutting is right only after sorting: with 10 kept events and 3 new ones, the 13 are sorted
    // and the three lowest numbers fall off the end.
    if (m_bigThings.size() > kKeptThings) m_bigThings.resize(kKeptThings);
    Tell(kCampNewsOpenEvents);
}

void CGsCampWarMgrClt::RC_TopInfo(CGameUser&, CampWarRankings rankings) {
    for (size_t i = 0; i < rankings.size(); ++i) {
        m_tops[i] = std::move(rankings[i]);
        // The minimum makes this a cut only: a list longer than kRows is shortened, and a shorter
        // one is not padded with empty rows.
        m_tops[i].resize(std::min<size_t>(m_tops[i].size(), CampWarTop10::kRows));
    }
    Tell(kCampNewsCamps);
}

void CGsCampWarMgrClt::RC_GetWeekReward(CGameUser& user) {
    m_record->weeklyRewardWeek = GetWeek(1, 0);
    user.SysMsg(LanStringFind("CAMP_WAR_TIP_42"), kSysMsgTipBox);
    Tell(kCampNewsWeekReward);
}

void CGsCampWarMgrClt::RC_ChangeCamp(CGameUser& user) {
    // Camp 0 stands for no camp. The heroes' bonuses are refreshed after it is set, as when
    // joining.
    user.campWar.camp = 0;
    user.GetHeroes().RefreshBonuses();
    Tell(kCampNewsCamp);
}

void CGsCampWarMgrClt::RC_Worship(CGameUser&) {
    m_record->worshipDay = GetNowDay(0);
    // The error event also carries good news. The day is stored before either broadcast, so
    // listeners already find it in the record.
    Broadcast(CEV_CAMP_WAR_ERROR, int{kCampWarWorshipped});
    Tell(kCampNewsCourt);
}

void CGsCampWarMgrClt::RC_OpenBanquet(CGameUser&) {
    // The banquet belongs to the camp's record, while the days on which the player ate are kept in
    // the player's own, by RC_EatBanquet.
    m_camp.banquetDay = GetNowDay(0);
    m_camp.banquetTime = GetServerTime();
    Tell(kCampNewsCourt);
}

void CGsCampWarMgrClt::RC_EatBanquet(CGameUser&, const std::array<uint32_t, 2>& days) {
    m_record->banquetDays = days;
    Tell(kCampNewsCourt);
}

void CGsCampWarMgrClt::RC_Donate(CGameUser&, uint8_t donations) {
    // The server's count replaces the old one instead of being added to it, so the same message
    // twice gives the same result.
    m_record->donations = donations;
    Broadcast(CEV_CAMP_WAR_ERROR, int{kCampWarDonated});
    Tell(kCampNewsCourt);
}

void CGsCampWarMgrClt::RC_Resources(CGameUser&, uint32_t resources) {
    // Only this field changes. The rest of the camp's record stays as the last RC_CampInfo left
    // it.
    m_camp.resources = resources;
    Tell(kCampNewsResources);
}

void CGsCampWarMgrClt::RC_UseSkill(CGameUser&, uint8_t error) {
    // A refusal ends here, so neither the court's news nor the success code follows it.
    if (error != kCampWarOk) return Refused(error);
    Tell(kCampNewsCourt);
    Broadcast(CEV_CAMP_WAR_ERROR, int{kCampWarSkillUsed});
}

void CGsCampWarMgrClt::RC_NotifyUseSkill(CGameUser&, int32_t, uint32_t endTime) {
    // Only the end time is kept, and the city id is not used. The next RC_CampInfo replaces it
    // together with the whole camp record.
    m_camp.skillEndTime = endTime;
    Tell(kCampNewsSkill);
}
