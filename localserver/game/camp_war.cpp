// The wars themselves: who takes part, what the teams earn, and what each day brings.

#include "localserver/game/camp_war.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "common/data/camp_war_tables.h"
#include "common/model/arithmetic.h"
#include "common/model/record/stored_fields.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/protocol/sync.h"
#include "common/systems/camp_war/camp_war_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "localserver/people/stand_ins.h"
#include "localserver/realm/false_future.h"
#include "localserver/store/accounts.h"
#include "qo_lib/time.h"

namespace localserver {
namespace {

// Keeps one war for each area: its camps, its cities and the members who fight in them. Events
// from the cities and from the players change shared records and mark what changed. Tick lets the
// cities act once a second, and TellNews then sends the marked changes to the players concerned. A
// member's record is shared with the player who is online, and a team is shared between its
// owner's record and its city, which Link restores at the start. BeginDay closes the day's
// accounts, and posts are dealt out again whenever merit or camp changes.
constexpr size_t kKeptThings = 10;

// The area fills the highest bits of a key, so the members of one area stand next to each other in
// m_members, ordered by role id. Rank relies on this to walk through a single area.
constexpr int kAreaShift = Accounts::kIdBits + kServerIdBits;  // above all that a role's id fills

// A stand-in may take part in the war of each area.
uint64_t KeyOf(int listedAs, uint64_t roleId) {
    // The cast must come before the shift, since an int can't be shifted this far. The role id has
    // to stay below the shift, or it would change the area.
    return static_cast<uint64_t>(listedAs) << kAreaShift | roleId;
}
uint64_t KeyOf(const Area& area, uint64_t roleId) {
    return KeyOf(area.listedAs, roleId);
}

// BeginDay settles income up to this moment instead of the current one. If it runs at 00:00:03,
// the result is still 00:00:00 of that day, so those three seconds belong to the new day.
uint32_t LastMidnight() {
    const qo_lib::QoTime now(static_cast<time_t>(GetServerTime()));
    return static_cast<uint32_t>(qo_lib::QoTime(now.year, now.month, now.day, 0, 0, 0).seconds);
}

// The highest post that the player's merit has earned and that no better player holds.
uint8_t BestPost(uint32_t merit, const std::map<uint8_t, int>& holders) {
    // The search runs downwards, so the first post that passes both tests is the highest. The
    // lowest post is never tested and is what remains for everybody else.
    for (uint8_t post = kCampPostHead; post > kCampPostLowest; --post) {
        const SCampWarPostInfo* info = ResFindCampWarPost(post);
        if (!info || int64_t{merit} < info->exploit) continue;
        const auto found = holders.find(post);
        // A limit of 0 means that any number may hold the post. With a limit of 2 and two holders
        // counted already, 2 < 2 fails and the search goes on to the next lower post.
        if (info->holders == 0 || found == holders.end() || found->second < info->holders) return post;
    }
    return kCampPostLowest;
}

// Hands over each stored time together with the longest span that it can lie ahead, taken from the
// settings or from the skill that sets it.
void EndFalseFutures(AreaWar& war) {
    const SCampWarSettings& settings = CampWarSystem_Shared()->GetSettings();
    // The member pointer selects which time of the skill is read, its duration or its cool-down. A
    // skill that the table lacks gives 0.
    const auto timeOf = [](int skill, int SCampWarSkillInfo::*time) {
        const SCampWarSkillInfo* info = ResFindCampWarSkill(skill);
        return info ? static_cast<uint32_t>(info->*time) : 0;
    };
    for (CampWarCampData& camp : war.camps) {
        EndFalseFuture(camp.skillEndTime, timeOf(kCampCallToArms, &SCampWarSkillInfo::duration));
        for (int skill = 0; skill < CampWarCampData::kSkills; ++skill) {
            EndFalseFuture(camp.coolDownEnds[skill], timeOf(skill, &SCampWarSkillInfo::coolDown));
        }
    }
    for (const auto& city : war.map.Cities()) {
        EndFalseFuture(city->safeUntil, settings.safeTime);
        EndFalseFuture(city->nextFightTime, settings.fightTime);
        EndFalseFuture(city->lockedForOwnUntil, timeOf(kCampSiege, &SCampWarSkillInfo::duration));
        EndFalseFuture(city->lockedForOthersUntil, timeOf(kCampTruce, &SCampWarSkillInfo::duration));
        // This time records something that has already happened, so it may not lie ahead at all.
        EndFalseFuture(city->lastIncomeTime, 0);
    }
}

}  // namespace

Reply WarRefusal(CampWarError error) {
    return Reply(s2c_camp_war::kTeamSent, error);
}

bool CampWars::Start() {
    Relay(EV_UserChangeName, &CampWars::ChangeName);
    Relay(EV_UserFeatsChanged, &CampWars::CountMerit);
    Listen(EV_CampWar_City_State, this, &CampWars::OnCityState);
    // Both events concern the teams alone. OnCityTeams therefore marks the city without a new
    // state, and TellNews leaves out kCityChanged for it.
    Listen(EV_CampWar_Reload_Packet, this, &CampWars::OnCityTeams);
    Listen(EV_CampWar_City_Team_Add, this, &CampWars::OnCityTeams);
    Listen(EV_CampWar_City_ChangeCamp, this, &CampWars::OnConquest);
    Listen(EV_CampWar_Camp_Plunder, this, &CampWars::OnPlunder);
    Listen(EV_CampWar_Team_Dismiss, this, &CampWars::OnDismissal);
    Listen(EV_CampWar_User_Add_Activity, this, &CampWars::OnActivity);
    Daily(0, &CampWars::BeginDay);
    // This must come before Link, which looks up the owners of teams by their present keys and
    // would send home the teams of a member it can't find.
    RenewKeys();
    for (auto& [listedAs, war] : m_wars) {
        EndFalseFutures(war);
        if (const Area* area = FindArea(static_cast<int>(listedAs))) Link(*area, war);
    }
    return true;
}

// Older records stand under keys in which a long role id ran into the area.
void CampWars::RenewKeys() {
    constexpr int kFormerShift = 48;
    std::vector<Stored<WarMember>::node_type> former;
    // Keys are sorted and the former ones have nothing in the area's bits, so they come first and
    // the loop can stop at the first present one. They are all taken out before any goes back in,
    // which keeps the walk apart from the new keys.
    while (!m_members.empty() && m_members.begin()->first >> kAreaShift == 0) {
        former.push_back(m_members.extract(m_members.begin()));
    }
    for (auto& record : former) {
        // The id comes from the record because the key can't be split reliably. In area 2, an id
        // with bit 48 set gave a key whose upper part reads 3 instead of 2. The remainder takes
        // the id's lowest bits, which name the home area.
        const uint64_t roleId = record.mapped().record->userId;
        const Area* home = FindArea(static_cast<int>(roleId % (1 << kServerIdBits)));  // a stand-in has none
        record.key() = KeyOf(home ? home->listedAs : static_cast<int>(record.key() >> kFormerShift), roleId);
        m_members.insert(std::move(record));
    }
}

// A copy of an absent player also has the bonus of the player's post.
void CampWars::Keep(CGameUser& user, CStoredFields& fields) {
    std::shared_ptr<CampWarUserData>& record = user.campWar.record;
    uint8_t post = record ? record->post : 0;
    fields("post", post);
    // A record that exists already is the source of the post and stays as it is. Without a post
    // there is nothing to carry, so no record is made.
    if (record || post == 0) return;
    record = std::make_shared<CampWarUserData>();
    record->post = post;
}

// The wars.

AreaWar& CampWars::WarOf(const Area& area) {
    // This has to be asked before the next line, which creates the entry. The war is in the map
    // before Begin runs, so a call of WarOf from within Begin finds it and doesn't begin it twice.
    const bool isNew = m_wars.count(area.listedAs) == 0;
    AreaWar& war = m_wars[area.listedAs];
    if (isNew) Begin(area, war);
    return war;
}

void CampWars::Begin(const Area& area, AreaWar& war) {
    for (const auto& city : war.map.Cities()) {
        // Income counts from the beginning of the war.
        city->lastIncomeTime = GetServerTime();
        city->CreateNpcArmy(city->GetInfo().armyNum);
    }
    EnlistStandIns(*this, area, GetRealm().standIns);
}

// Puts the heroes of the players' teams in their places. A team that only one side knows is sent home.
void CampWars::Link(const Area& area, AreaWar& war) {
    // Collects the teams that both a city and their owner know. A team that is listed twice is
    // placed once, because the second insertion fails.
    std::set<const CampWarFightData*> placed;
    for (const auto& city : war.map.Cities()) {
        const auto link = [&](std::vector<CampWarCityData::Team> line) {
            std::vector<CampWarCityData::Team> linked;
            for (const CampWarCityData::Team& place : line) {
                WarMember* owner = place->ownerId ? Find(area, place->ownerId) : nullptr;
                // A team without an owner has no record to be compared with and keeps its place.
                if (!place->ownerId) linked.push_back(place);
                if (!owner) continue;
                const auto& teams = owner->record->teams;
                const auto found = std::find_if(teams.begin(), teams.end(), [&](const CampWarCityData::Team& team) {
                    return team->cityId == city->GetId() && team->serial == place->serial;
                });
                // The object from the owner's record takes the place of the city's own, so both
                // sides share one team again. AreaOf compares addresses and would not recognise a
                // mere copy.
                if (found != teams.end() && placed.insert(found->get()).second) linked.push_back(*found);
            }
            return linked;
        };
        city->SetTeams(link(city->defenders.teams), link(city->attackers.teams));
    }
    for (auto& [key, member] : m_members) {
        if (Find(area, member.record->userId) != &member) continue;
        // The loop runs over a copy because RemoveFightTeam changes the list itself.
        for (const CampWarCityData::Team& team : std::vector(member.record->teams)) {
            if (!placed.count(team.get())) member.record->RemoveFightTeam(*team);
        }
    }
}

// The address decides, since each area's war has its own map and the same city ids can occur in
// several of them.
const Area* CampWars::AreaOf(const CampWarCityData& city) {
    for (const auto& [listedAs, war] : m_wars) {
        if (war.map.GetCityData(city.GetId()) == &city) return FindArea(static_cast<int>(listedAs));
    }
    return nullptr;
}

const Area* CampWars::AreaOf(const CampWarFightData& team) {
    for (const auto& [listedAs, war] : m_wars) {
        const Area* area = FindArea(static_cast<int>(listedAs));
        const WarMember* owner = area ? Find(*area, team.ownerId) : nullptr;
        if (!owner) continue;
        for (const CampWarCityData::Team& own : owner->record->teams) {
            if (own.get() == &team) return area;
        }
    }
    return nullptr;
}

void CampWars::Tick(uint32_t) {
    const uint32_t now = GetServerTime();
    // Further ticks within the same second end here. The exchange stores the new second in the
    // same step.
    if (std::exchange(m_lastSecond, now) == now) return;
    for (auto& [listedAs, war] : m_wars) {
        for (const auto& city : war.map.Cities()) city->Tick(now);
    }
    TellNews();
}

// Credits the income to the camp that holds the city at the time of the call. DealIncome is also
// called for a city without a camp, whose income goes to nobody.
void CampWars::Collect(AreaWar& war, CampWarCityData& city, uint32_t time) {
    const auto income = static_cast<uint32_t>(city.DealIncome(time));
    if (city.camp) war.CampOf(city.camp).today.Of(city.GetInfo().rewardType) += income;
}

// The income of the previous day is distributed on the new one.
void CampWars::BeginDay() {
    for (auto& [listedAs, war] : m_wars) {
        // All cities must pay before the totals move, or the last income of the old day would
        // count for the new one.
        for (const auto& city : war.map.Cities()) Collect(war, *city, LastMidnight());
        for (CampWarCampData& camp : war.camps) {
            camp.yesterday = std::exchange(camp.today, {});
            camp.contributionYesterday = std::exchange(camp.contributionToday, 0);
        }
    }
    for (auto& [key, member] : m_members) {
        CampWarUserData& record = *member.record;
        record.contributionYesterday = std::exchange(record.contributionToday, 0);
        record.donations = 0;
        MarkMember(record.userId);
    }
    for (const auto& [listedAs, war] : m_wars) {
        const Area* area = FindArea(static_cast<int>(listedAs));
        if (!area) continue;
        ContributeAsStandIns(*this, *area);
        for (const auto& city : war.map.Cities()) MarkCity(*area, *city, true);
    }
}

void CampWars::Note(const Area& area, const char* key, const std::string& name, uint8_t camp, int skill, int cityId) {
    std::vector<CampWarBigThing>& things = WarOf(area).things;
    // The newest entry stands first, so its number is the highest. Numbers go on when old entries
    // fall out: after 1 to 10, the next entry is 11 and number 1 is dropped.
    const uint32_t number = things.empty() ? 1 : things.front().number + 1;
    things.insert(things.begin(), {number, GetServerTime(), PackCampEvent(key, name, camp, skill, cityId)});
    if (things.size() > kKeptThings) things.pop_back();
}

// Their members.

WarMember* CampWars::Find(const Area& area, uint64_t roleId) {
    // Looking up never creates a member, unlike Enlist. Null means that the role has not enlisted
    // in this area.
    const auto found = m_members.find(KeyOf(area, roleId));
    return found == m_members.end() ? nullptr : &found->second;
}

WarMember& CampWars::Enlist(const Area& area, uint64_t roleId, const std::string& name) {
    WarMember& member = m_members[KeyOf(area, roleId)];
    member.record->userId = roleId;
    member.record->name = name;
    return member;
}

WarMember& CampWars::MemberOf(Player& player) {
    WarMember& member = Enlist(player.area, player.roleId, player.user->name);
    // The user and the member share one record from here on, so a new post reaches the player
    // without being copied.
    player.user->campWar.record = member.record;
    return member;
}

std::vector<WarMember*> CampWars::Rank(const Area& area, uint8_t camp) {
    (void)WarOf(area);  // so that even the first visitor meets others
    std::vector<WarMember*> ranked;
    // Starts at the lowest key that the area can have and stops at the first member whose key
    // belongs to another area.
    for (auto member = m_members.lower_bound(KeyOf(area, 0));
         member != m_members.end() && member->first == KeyOf(area, member->second.record->userId); ++member) {
        if (member->second.camp == camp) ranked.push_back(&member->second);
    }
    // Members with equal merit keep the order of their role ids, so repeated calls don't swap
    // their posts.
    std::stable_sort(ranked.begin(), ranked.end(), [](const WarMember* a, const WarMember* b) {
        return a->record->shownCounter > b->record->shownCounter;
    });
    return ranked;
}

// Deals out the posts of a camp anew, from the most merit to the least. If two members have earned
// a post with a single place, the first in rank gets it and the second gets the next lower one
// that is free.
void CampWars::AssignPosts(const Area& area, uint8_t camp) {
    if (camp == 0) return;
    std::map<uint8_t, int> holders;
    for (const WarMember* member : Rank(area, camp)) {
        CampWarUserData& record = *member->record;
        const uint8_t post = BestPost(record.shownCounter, holders);
        // Counted before the test for a change, because members who keep their post fill a place
        // too.
        ++holders[post];
        if (std::exchange(record.post, post) == post) continue;
        MarkMember(record.userId);
        if (const Player* player = GetRealm().players.FindByRole(record.userId)) {
            player->user->GetHeroes().RefreshBonuses();
        }
        if (post != kCampPostHead) continue;
        Note(area, "CAMP_EVENT_CROWN", record.name, camp);
    }
}

void CampWars::GiveMerit(const Area& area, WarMember& member, int merit) {
    if (merit <= 0) return;
    CampWarUserData& record = *member.record;
    // For a player who is online the counter isn't raised here. CountMerit does that when the
    // player's feats change.
    if (const Player* player = GetRealm().players.FindByRole(record.userId)) return player->user->AddFeats(merit);
    // An absent member's merit waits here until OnEnter pays it out, but counts for the rank at
    // once. The sum is formed in 64 bits so that it can't overflow before it is limited.
    member.unpaidMerit = Saturate(int64_t{member.unpaidMerit} + merit);
    record.shownCounter += static_cast<uint32_t>(merit);
    AssignPosts(area, member.camp);
}

// Posts depend on all merit ever earned. The shop uses the merit that is left.
void CampWars::CountMerit(Player& player, CGameUser&, int32_t change) {
    if (change <= 0) return;
    WarMember& member = MemberOf(player);
    member.record->shownCounter += static_cast<uint32_t>(change);
    MarkMember(player.roleId);
    AssignPosts(player.area, member.camp);
}

void CampWars::Contribute(const Area& area, WarMember& member, int amount) {
    if (member.camp == 0 || amount <= 0) return;
    member.record->contributionToday += static_cast<uint32_t>(amount);
    WarOf(area).CampOf(member.camp).contributionToday += static_cast<uint32_t>(amount);
}

void CampWars::Join(Player& player, uint8_t camp) {
    WarMember& member = MemberOf(player);
    // The camp must change before posts are assigned, or the player would still take up a place in
    // the former one. For a player who had no camp, the first AssignPosts returns at once.
    const uint8_t former = std::exchange(member.camp, camp);
    player.user->campWar.camp = camp;
    // The post is earned afresh in the new camp. Keeping the old one would hide a head who becomes
    // head again from AssignPosts, and the event would not be noted.
    member.record->post = kCampPostLowest;
    AssignPosts(player.area, former);
    AssignPosts(player.area, camp);
    // AssignPosts refreshes bonuses when a post changes, which leaves out a player who stays at
    // the lowest post just set.
    player.user->GetHeroes().RefreshBonuses();
}

void CampWars::ChangeName(Player& player, CGameUser& user) {
    WarMember* member = Find(player.area, player.roleId);
    if (!member) return;
    member->record->name = user.name;
    // Teams in the cities are the same objects, so the cities show the new name as well.
    for (const CampWarUserData::Team& team : member->record->teams) team->ownerName = user.name;
    MarkMember(player.roleId);
}

// What happens in the cities.

void CampWars::OnCityState(CampWarCityData* city) {
    if (const Area* area = AreaOf(*city)) MarkCity(*area, *city, true);
}

void CampWars::OnCityTeams(CampWarCityData* city) {
    if (const Area* area = AreaOf(*city)) MarkCity(*area, *city);
}

void CampWars::OnConquest(CampWarCityData* city, const CampWarFightData* winner) {
    const Area* area = AreaOf(*city);
    if (!area) return;
    // Collect pays the camp that the city names now, so this has to happen while the city still
    // belongs to the loser. The winner then earns nothing for the time before the conquest.
    Collect(WarOf(*area), *city, GetServerTime());
    city->lockedForOwnUntil = city->lockedForOthersUntil = 0;  // a siege must not stop the players who end it
    Note(*area, "CAMP_EVENT_CONQUEST", winner->ownerName, winner->camp, 0, city->GetId());
}

void CampWars::OnPlunder(int camp, const CampWarFightData* winner, CampWarCityData* city) {
    const Area* area = AreaOf(*city);
    if (!area || camp == 0) return;
    AreaWar& war = WarOf(*area);
    SCampWarIncome& lost = war.CampOf(static_cast<uint8_t>(camp)).today;
    SCampWarIncome& won = war.CampOf(winner->camp).today;
    const double rate = CampWarSystem_Shared()->GetSettings().plunderRate;
    for (const auto amount : {&SCampWarIncome::feats, &SCampWarIncome::diamonds, &SCampWarIncome::gold}) {
        // Fractions are dropped, and what one camp loses the other gains exactly. At a rate of
        // 0.1, a camp with 1005 loses 100 and keeps 905. The rate must lie between 0 and 1, or the
        // loser would fall below zero.
        const auto loot = static_cast<uint32_t>(lost.*amount * rate);
        lost.*amount -= loot;
        won.*amount += loot;
    }
    Note(*area, "CAMP_EVENT_PLUNDER", winner->ownerName, winner->camp, 0, city->GetId());
}

void CampWars::OnDismissal(const CampWarFightData* team) {
    const Area* area = AreaOf(*team);
    if (!area) return;
    // The owner's id is read first, because the team may cease to exist once its record lets go of
    // it.
    MarkMember(team->ownerId);
    // Find can't fail here, since AreaOf has just found the team in this owner's record.
    Find(*area, team->ownerId)->record->RemoveFightTeam(*team);
}

void CampWars::OnActivity(const CampWarFightData* team, bool isDefending, int amount) {
    const Area* area = AreaOf(*team);
    if (!area) return;
    constexpr int kForAPoint = 100;
    WarMember& owner = *Find(*area, team->ownerId);
    const CampWarCityData* city = WarOf(*area).map.GetCityData(team->cityId);
    // The division comes first and drops the remainder: an amount of 250 in a city with a factor
    // of 3 gives 2 * 3 = 6. An amount of 99 gives 0 and is raised to 1, so every activity earns
    // something.
    const int merit = std::max(Saturate(int64_t{amount / kForAPoint} * (city ? city->GetInfo().active : 1)), 1);
    if (!isDefending) ++owner.record->fightCount;
    Contribute(*area, owner, merit);
    if (!StandIns::HasId(team->ownerId)) GiveMerit(*area, owner, merit);  // theirs stays within a player's reach
    MarkMember(team->ownerId);
}

// What the players are told.

void CampWars::OnEnter(Player& player) {
    CGameUser& user = *player.user;
    WarMember* member = Find(player.area, player.roleId);
    user.campWar.camp = member ? member->camp : 0;
    // The shared record replaces one that Keep may have made from the stored post. Entering
    // doesn't enlist anybody, so a stranger has none.
    user.campWar.record = member ? member->record : nullptr;
    if (member) {
        // The exchange clears the amount as it is read, so it is paid once.
        user.AddFeats(std::exchange(member->unpaidMerit, 0));
        const SCureRates& rates = CampWarSystem_Shared()->GetSettings().cureRates;
        for (const auto& hero : member->record->heroes) EndFalseFuture(hero->cureUntil, GetCureSeconds(*hero, rates));
    }
    // Comes last because the bonuses depend on the post in the record set above.
    user.GetHeroes().RefreshBonuses();
}

void CampWars::OnWholeUser(Player& player) {
    constexpr int32_t kNoChange = 0;
    ShowOwn(player);
    player.Send(CampReply(player));
    // The last message about spent merit may have been lost with the connection.
    if (Find(player.area, player.roleId)) player.Send(s2c_sync::kFeats, player.user->campWar.feats, kNoChange);
}

void CampWars::OnNewDay(Player& player) {
    // BeginDay resets the other daily counters but leaves this one to the player's own new day.
    if (WarMember* member = Find(player.area, player.roleId)) member->record->fightCount = 0;
    MarkMember(player.roleId);
}

std::vector<Player*> CampWars::PlayersOf(const Area& area, uint8_t camp) const {
    std::vector<Player*> found;
    for (Player& player : GetRealm().players.All()) {
        const bool isThere = player.phase == Player::kPlaying && player.area.listedAs == area.listedAs;
        if (isThere && player.user->campWar.camp == camp) found.push_back(&player);
    }
    return found;
}

void CampWars::ShowOwn(Player& player) {
    // A player who has not enlisted gets the same messages, filled from an empty record, without
    // becoming a member.
    const CampWarUserData stranger;
    const WarMember* member = Find(player.area, player.roleId);
    const CampWarUserData& record = member ? *member->record : stranger;
    player.Send(s2c_camp_war::kOwnHeroes, record);
    player.Send(s2c_camp_war::kOwn, player.user->campWar.camp, record.fightCount, record.post);
}

Reply CampWars::CampReply(const Player& player) {
    const uint8_t camp = player.user->campWar.camp;
    // Camps count from 1 and the table from 0, so camp 1 reads entry 0. Camp 0 must not reach the
    // table and gets an empty camp instead.
    return camp ? Reply(s2c_camp_war::kCamp, g_campMain.at(camp - 1u), WarOf(player.area).CampOf(camp))
                : Reply(s2c_camp_war::kCamp, 0, CampWarCampData());
}

void CampWars::ShowCamps(Player& player) {
    player.Send(CampReply(player));
    ShowOwn(player);
    ShowRankings(player);
}

void CampWars::ShowRankings(Player& player) {
    CampWarRankings rankings;
    for (uint8_t camp = 1; camp <= kCamps; ++camp) {
        auto& rows = rankings[camp - 1u];
        for (const WarMember* member : Rank(player.area, camp)) {
            const CampWarUserData& record = *member->record;
            // Rank has sorted the members, so the rows filled before this point are the best ones.
            if (rows.size() == CampWarTop10::kRows) break;
            rows.push_back({static_cast<uint32_t>(record.userId), record.shownCounter, record.post, record.name});
        }
    }
    player.Send(s2c_camp_war::kRankings, rankings);
}

Reply CampWars::CityReply(const Player& player, const CampWarCityData& city) {
    return Reply(s2c_camp_war::kCity, city.GetId(), city.GetUserTeamNum(player.roleId), city);
}

void CampWars::TellNews() {
    // Both sets are emptied before anything is sent, so a change marked meanwhile waits for the
    // next call.
    const auto cities = std::exchange(m_changedCities, {});
    const std::set<uint64_t> members = std::exchange(m_changedMembers, {});
    if (cities.empty() && members.empty()) return;
    for (Player& player : GetRealm().players.All()) {
        if (player.phase != Player::kPlaying || player.linkLost) continue;  // the player gets all of it after returning
        bool hasCampNews = members.count(player.roleId) > 0;
        if (hasCampNews) ShowOwn(player);
        const WarView& view = player.State<WarView>();
        for (const auto& [place, isStateNew] : cities) {
            const auto [listedAs, cityId] = place;
            // News of a city goes to players of its area who have the map open. The city's details
            // need that city to be in view, and the fight needs the player to be watching as well.
            if (listedAs != player.area.listedAs || !view.isMapOpen) continue;
            hasCampNews = true;
            const CampWarCityData& city = *WarOf(player.area).map.GetCityData(cityId);
            if (view.cityId == cityId) player.Send(CityReply(player, city));
            if (view.cityId == cityId && view.isWatching) player.Send(s2c_camp_war::kFight, city);
            if (isStateNew) player.Send(s2c_camp_war::kCityChanged, SCampWarCityState{city.GetId(), city});
        }
        // A lost city has paid its camp, and everybody who has fought has changed all shares.
        if (hasCampNews && view.isMapOpen) player.Send(CampReply(player));
        // One member's merit can move others in the list, so the rankings are sent even if this
        // player's own record is unchanged.
        if (!members.empty() && view.isMapOpen) ShowRankings(player);
    }
}

const FeatureEntry g_campWars("camp_war", Make<CampWars>);

}  // namespace localserver
