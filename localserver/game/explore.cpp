// Exploration: which areas are open, and the tickets that its places take. Its fights are carried by battle.cpp.

#include "common/systems/explore/explore_system.h"

#include <algorithm>
#include <optional>

#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/protocol/explore.h"
#include "common/systems/campaign/battle_system.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "localserver/game/stage_fights.h"
#include "localserver/people/own_line_up.h"
#include "localserver/realm/false_future.h"
#include "localserver/realm/feature.h"

namespace localserver {
namespace {

CGameSystemExplore& Rules() {
    return *ExploreSystem_Shared();
}

// Everything is closed below the opening level.
SExploreTabs OpenFor(const CGameUser& user) {
    SExploreTabs tabs;
    if (Rules().CheckOpenSystem(&user)) tabs.isOpen = Rules().AskWhatIsOpen();
    return tabs;
}

EExploreAreaError CheckArea(const CGameUser& user, const SExploreData& area, int tab) {
    // The rules are one object for all players and hold one state of what is open. It is set for
    // this user right before the question, or the answer would follow from whoever asked last.
    Rules().SetOpen(OpenFor(user).isOpen);
    return Rules().CheckOpenExplore(&user, area, tab);
}

Reply SpecialTickets(const CGameUser& user) {
    return Reply(s2c_explore::kSpecialTickets, user.GetExploreSD());
}

// Sends the current state of the tickets that this stage takes, so it has to be called after they
// have changed. If FindExploreTickets has none for the stage's type, the stage takes special
// tickets, and then it must have a ticket kind, which serves as an index below.
void TellTickets(Player& player, const SNodeInfo& stage) {
    SExploreChange change;
    if (const SUserValues::Tickets* tickets = FindExploreTickets(*player.user, stage.type)) {
        constexpr uint8_t kFirstWithOwnTickets = 3;
        change.kind = stage.type < kFirstWithOwnTickets ? SExploreChange::kShared : SExploreChange::kPlace;
        // Types below 3 share their tickets and have place 0; from 3 on the places count from 0
        // again, so type 3 is place 0 and type 5 is place 2.
        change.place = static_cast<uint8_t>(std::max(stage.type - kFirstWithOwnTickets, 0));
        change.count = tickets->count;
        change.coolDownEnd = tickets->coolDownEnd;
    } else {
        change.kind = SExploreChange::kSpecial;
        change.place = static_cast<uint8_t>(stage.type - kStageFirstSpecial);
        change.ticketKind = static_cast<uint8_t>(SpecialTicketKind(stage));
        const CExplorSD::Tickets& held = player.user->GetExploreSD()[change.place].tickets[change.ticketKind];
        change.count = held.free;
        change.bought = held.bought;
    }
    player.Send(s2c_explore::kTickets, change);
}

// Sweeps need no more than this, whatever still cools down.
bool IsOpenFor(Player& player, const SNodeInfo& stage) {
    const auto spot = Rules().FindSpot(stage.id);
    return spot && CheckArea(*player.user, spot->area, spot->tab) == kAreaOpen &&
           player.user->GetLevel() >= spot->place.needLevel;
}

bool MayEnter(Player& player, const SNodeInfo& stage) {
    CGameUser& user = *player.user;
    const auto spot = Rules().FindSpot(stage.id);
    // IsOpenFor has to come first: it fails for a stage without a spot, and so keeps the next
    // condition from reading the place of an empty one.
    if (!IsOpenFor(player, stage) || Rules().CheckEnter(&user, spot->place, stage.type) != kPlaceOk) return false;
    // Stages with ordinary tickets have passed everything by now. The special ones must also have
    // a ticket kind, pass IsCount for it and have no lock running; a lock that ends in this very
    // second is over.
    if (FindExploreTickets(user, stage.type)) return true;
    const int kind = SpecialTicketKind(stage);
    if (kind < 0) return false;
    const CExplorSD& tickets = user.GetExploreSD()[stage.type - kStageFirstSpecial];
    return tickets.IsCount(kind) && tickets.lockTime <= GetServerTime();
}

void TakeTickets(Player& player, const SNodeInfo& stage, int count) {
    if (SUserValues::Tickets* tickets = FindExploreTickets(*player.user, stage.type)) {
        // Takes no more than there are: 3 from a count of 2 leaves 0, where a plain subtraction
        // would go below zero.
        tickets->count -= static_cast<uint8_t>(std::min<int>(count, tickets->count));
    } else {
        player.user->GetExploreSD()[stage.type - kStageFirstSpecial].SubExploreSD(SpecialTicketKind(stage), count);
    }
    TellTickets(player, stage);
}

void CoolDown(Player& player, const SNodeInfo& stage) {
    const auto spot = Rules().FindSpot(stage.id);
    // Without a spot the end is the present time, which means no wait. With a cool-down of 300, a
    // victory at 1000 gives 1300.
    const uint32_t end = GetServerTime() + (spot ? spot->place.coolDown : 0);
    if (SUserValues::Tickets* tickets = FindExploreTickets(*player.user, stage.type)) {
        tickets->coolDownEnd = end;
        TellTickets(player, stage);
    } else {
        // The lock belongs to the whole record, so it holds for all its ticket kinds. The full
        // list is sent because the change that TellTickets sends for special tickets carries no
        // end of a cool-down.
        player.user->GetExploreSD()[stage.type - kStageFirstSpecial].lockTime = end;
        player.Send(SpecialTickets(*player.user));
    }
}

// A time doesn't tell which place it is from.
uint32_t LongestCoolDown() {
    // The longest cool-down of all listed places therefore serves as the measure for every stored
    // time. Areas and places without data are skipped, and if none is left the result is 0.
    uint32_t longest = 0;
    for (int tab = 0; tab < CGameSystemExplore::kTabs; ++tab) {
        for (const int areaId : Rules().AreasOf(tab)) {
            const std::optional<SExploreData> area = CGameSystemExplore::GetExploreData(areaId);
            if (!area) continue;
            for (const int placeId : area->places) {
                const auto place = CGameSystemExplore::GetExplorePlaceData(placeId);
                if (place) longest = std::max(longest, place->coolDown);
            }
        }
    }
    return longest;
}

// Answers the requests about areas, line-ups and tickets. The fights don't pass through this
// class: they reach the functions above through g_fights.
class Explore : public Feature {
    bool Start() override {
        Serve(c2s_explore::kSaveLineUp, &Explore::SaveLineUp);
        Serve(c2s_explore::kEnterArea, &Explore::EnterArea);
        Serve(c2s_explore::kOpen, &Explore::Open);
        Serve(c2s_explore::kBuySpecial, &Explore::BuySpecial);
        Serve(c2s_explore::kBuyTickets, &Explore::BuyTickets);
        return true;
    }

    void OnEnter(Player& player) override {
        // The stored ends are checked once when the player enters, before they can block a stage.
        // The longest cool-down is worked out first, as it is the same for all of them.
        const uint32_t longest = LongestCoolDown();
        SUserValues::Explore& explore = player.user->explore;
        EndFalseFuture(explore.shared.coolDownEnd, longest);
        for (SUserValues::Tickets& place : explore.places) EndFalseFuture(place.coolDownEnd, longest);
        for (CExplorSD& special : player.user->GetExploreSD()) EndFalseFuture(special.lockTime, longest);
    }

    // A month card allows more special tickets, and may have come with this.
    void OnCount(Player& player, Deed what, uint32_t, int) override {
        if (what != Deed::kDiamondsRecharged) return;
        // Called for what it does to the user's limits, not for its result. It must precede the
        // message, which would otherwise show the old limits.
        Rules().GetSDMaxCount(*player.user, CExplorSD::kLimitsOnly);
        player.Send(SpecialTickets(*player.user));
    }

    Reply SaveLineUp(Player& player, const LineUp& lineUp) {
        // A line-up that doesn't fit the player's heroes is not stored. The client gets the whole
        // user again, so that it returns to the state held here.
        if (!IsOwnLineUp(*player.user, lineUp)) {
            player.user->SysMsg("MSG_NOT_POSSIBLE", kSysMsgToast);
            player.SendWholeUser();
            return Reply::None();
        }
        player.user->GetBattle().lineUps[UserBattle::kExplore] = lineUp;
        return Reply::None();
    }

    Reply Open(Player& player, uint8_t tab) {
        SExploreTabs tabs = OpenFor(*player.user);
        tabs.shownTab = tab;
        return Reply(s2c_explore::kOpened, tabs);
    }

    Reply EnterArea(Player& player, uint8_t tab, uint32_t areaId) {
        const std::optional<SExploreData> area = Rules().GetExploreData(static_cast<int>(areaId));
        // An unknown area is reported as closed, and CheckArea is asked only if there is one.
        const EExploreAreaError error = area ? CheckArea(*player.user, *area, tab) : kAreaClosed;
        return Reply(s2c_explore::kAreaEntered, error, areaId);
    }

    Reply BuySpecial(Player& player, const SSpecialTicket& ticket) {
        CGameUser& user = *player.user;
        const auto offer = Rules().GetSDBuyRmb(&user, ticket.record, ticket.kind);
        SSpecialBought bought;
        bought.ticket = ticket;
        const bool exists = ticket.record < user.GetExploreSD().size();
        CExplorSD* tickets = exists ? &user.GetExploreSD()[ticket.record] : nullptr;
        // Nothing has been changed up to here, so a refusal leaves both diamonds and tickets as
        // they were. A ticket is sold only if the rules have no objection, IsBuy allows the kind,
        // IsCount is false for it and the diamonds cover the price.
        if (offer.verdict != 0 || !tickets->IsBuy(ticket.kind) || tickets->IsCount(ticket.kind) ||
            user.data.diamonds < offer.price) {
            bought.result = SSpecialBought::kOutdated;
            // The refusal brings the tickets as they are now, so that the client can correct the
            // offer it has shown.
            if (tickets) bought.tickets = *tickets;
            return Refuse(player, "MSG_OFFER_CHANGED", Reply(s2c_explore::kSpecialBought, bought));
        }
        user.RemoveDiamond(offer.price);
        tickets->AddExploreSD(ticket.kind);
        return Reply(s2c_explore::kSpecialBought, bought);
    }

    Reply BuyTickets(Player& player, uint8_t stageType) {
        CGameUser& user = *player.user;
        const EExploreBuyError error = Rules().CheckExploreCanBuy(user, stageType);
        // Made before the purchase because it serves both outcomes: it holds only the verdict and
        // the stage type, and neither changes below.
        const Reply reply(s2c_explore::kTicketsBought, error, stageType);
        if (error != kExploreBuyOk) return Refuse(player, "MSG_OFFER_CHANGED", reply);
        // The price is read on the strength of the check above, so these two steps have to stay
        // behind it.
        user.RemoveDiamond(*Rules().TicketPrice(user, stageType));
        Rules().AddBoughtTickets(user, stageType);
        return reply;
    }
};

const FeatureEntry g_explore("explore", Make<Explore>);

// Ties the functions above to the course of a fight: tickets are taken on entering, even if the
// fight is lost later, while the cool-down starts only with a victory. The line-up named here is
// the one that SaveLineUp stores.
const RegisterStageFight g_fights(kMapExplore, [](StageFight& fight) {
    fight.lineUp = UserBattle::kExplore;
    fight.hires = kLineUpExplore;
    fight.deed = Deed::kExploration;
    fight.mayEnter = MayEnter;
    fight.maySweep = IsOpenFor;
    fight.treasure = [](Player& player, const SNodeInfo& stage) { return Rules().GetSDItem(*player.user, stage.id); };
    fight.onEntered = TakeTickets;
    fight.onWon = CoolDown;
});

}  // namespace
}  // namespace localserver
