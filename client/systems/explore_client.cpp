/*
 * Sends the player's explore requests to the server and turns the answers into changes of the
 * player's data, followed by events for the windows. Init ties the id of each answer to its
 * handler, and the senders go out through Ask. Saving a line-up also writes it locally at once.
 * Entering an area and opening leave a mark behind, by which their handlers later tell whether an
 * answer is still awaited. Where an answer changes data, that happens before the event, so a
 * listener reads the new values.
 */
#include "client/systems/explore_client.h"

#include "client/core/requests.h"
#include "common/model/user/user.h"
#include "common/systems/campaign/user_battle.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGameSystemExplore_Clt, CGameSystemExplore, 0)

qo_lib::QoEventDefine CEV_EXPLORE_OPENED("ExploreOpened", "i");
qo_lib::QoEventDefine CEV_EXPLORE_AREA("ExploreArea", "ii");
qo_lib::QoEventDefine CEV_EXPLORE_TICKETS("ExploreTickets", "");
qo_lib::QoEventDefine CEV_EXPLORE_BOUGHT("ExploreBought", "i");

CGameSystemExplore_Clt* SysExplore_Clt() {
    return FindSystem<CGameSystemExplore_Clt>(kExploreSystemName);
}

bool CGameSystemExplore_Clt::Init(const qo_lib::QoIni& config) {
    if (!CGameSystemExplore::Init(config)) return false;
    using Self = CGameSystemExplore_Clt;
    using namespace s2c_explore;
    static const Command<Self> kCommands[] = {
        {kTickets, &Self::RC_Explore_Change, "s2c_explore_change"},
        {kAreaEntered, &Self::RC_Explore_Battle_Back, "s2c_explore_battle_back"},
        {kOpened, &Self::RC_Explore_Open_Back, "s2c_explore_open_back"},
        {kSpecialBought, &Self::RC_Explore_SD_Buy, "s2c_explore_sd_buy_back"},
        {kSpecialTickets, &Self::RC_Explore_RechargeChange, "s2c_explore_sd_change"},
        {kTicketsBought, &Self::RC_ExploreBuy, "s2c_explore_buy"},
    };
    RegisterCmd(this, kCommands);
    return true;
}

bool CGameSystemExplore_Clt::SenderSaveLineup(const LineUp& lineUp) const {
    if (!GetUser()) return false;
    LineUp own = lineUp;
    // A value below kNoHero is raised to it, and one from kMaxHeroes on becomes kNoHero, so only
    // hero indices and empty slots are stored and sent. This has to come before CloseGaps, since
    // it can open new gaps.
    for (int32_t& slot : own) slot = slot < CHeroContainer::kMaxHeroes ? std::max(slot, kNoHero) : kNoHero;
    CloseGaps(own);
    GetUser()->GetBattle().lineUps[UserBattle::kExplore] = own;
    Ask(c2s_explore::kSaveLineUp, own);
    return true;
}

void CGameSystemExplore_Clt::SenderInBattle(uint32_t areaId, int tab) {
    // Only the latest request counts. After asking for area 3 and then 5, the answer for 3 is
    // dropped and the one for 5 is broadcast.
    m_awaitedArea = areaId;
    Ask(c2s_explore::kEnterArea, static_cast<uint8_t>(tab), areaId);
}

void CGameSystemExplore_Clt::SenderOpen(int tab) {
    // A count and not a flag: two requests in a row let two answers through.
    ++m_awaitedTabs;
    Ask(c2s_explore::kOpen, static_cast<uint8_t>(tab));
}

void CGameSystemExplore_Clt::SenderSD_Buy(int record, int kind, uint32_t areaId) const {
    Ask(c2s_explore::kBuySpecial, SSpecialTicket{static_cast<uint8_t>(record), static_cast<uint8_t>(kind), areaId});
}

void CGameSystemExplore_Clt::OnExploreBuy(uint8_t stageType) const {
    Ask(c2s_explore::kBuyTickets, stageType);
}

// A place or ticket kind out of range changes nothing, but the event still goes out.
void CGameSystemExplore_Clt::RC_Explore_Change(CGameUser& user, const SExploreChange& change) {
    SUserValues::Explore& held = user.explore;
    if (change.kind == SExploreChange::kShared) {
        held.shared = {change.count, change.coolDownEnd};
    } else if (change.kind == SExploreChange::kPlace && change.place < held.places.size()) {
        held.places[change.place] = {change.count, change.coolDownEnd};
    } else if (change.kind == SExploreChange::kSpecial && change.place < user.GetExploreSD().size() &&
               CExplorSD::IsKind(change.ticketKind)) {
        CExplorSD::Tickets& special = user.GetExploreSD()[change.place].tickets[change.ticketKind];
        special.free = change.count;
        special.bought = change.bought;
    }
    Broadcast(CEV_EXPLORE_TICKETS);
}

void CGameSystemExplore_Clt::RC_Explore_Battle_Back(CGameUser&, EExploreAreaError error, uint32_t areaId) {
    if (areaId != m_awaitedArea) return;
    m_awaitedArea = 0;
    Broadcast(CEV_EXPLORE_AREA, int{error}, static_cast<int>(areaId));
}

void CGameSystemExplore_Clt::RC_Explore_Open_Back(CGameUser&, const SExploreTabs& tabs) {
    // What is open is stored even when nobody waits for it; only the event depends on the count.
    SetOpen(tabs.isOpen);
    if (m_awaitedTabs == 0) return;
    --m_awaitedTabs;
    Broadcast(CEV_EXPLORE_OPENED, int{tabs.shownTab});
}

void CGameSystemExplore_Clt::RC_Explore_SD_Buy(CGameUser& user, const SSpecialBought& bought) {
    auto& records = user.GetExploreSD();
    if (bought.ticket.record >= records.size()) return;
    // An outdated record is replaced whole by the server's, while result 0 books the purchase on
    // the local one. Other results leave the tickets alone.
    if (bought.result == SSpecialBought::kOutdated) records[bought.ticket.record] = bought.tickets;
    if (bought.result == 0) records[bought.ticket.record].AddExploreSD(bought.ticket.kind);
    Broadcast(CEV_EXPLORE_TICKETS);
    if (bought.result != SSpecialBought::kOutdated) Broadcast(CEV_EXPLORE_BOUGHT, int{bought.result});
}

void CGameSystemExplore_Clt::RC_Explore_RechargeChange(CGameUser& user, const SSpecialTickets& tickets) {
    user.GetExploreSD() = tickets.records;
    Broadcast(CEV_EXPLORE_TICKETS);
}

void CGameSystemExplore_Clt::RC_ExploreBuy(CGameUser& user, EExploreBuyError error, uint8_t stageType) {
    // The answer names the stage type but no new count, so the client adds the tickets itself.
    if (error == kExploreBuyOk) AddBoughtTickets(user, stageType);
    Broadcast(CEV_EXPLORE_TICKETS);
}
