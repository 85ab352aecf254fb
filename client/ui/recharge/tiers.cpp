/*
 * Decides which offers a player sees and in what order, and fills the cells that show them.
 * ListTiers filters the table of the recharge system, sorts the normal offers and the one-time
 * offers separately and then merges them. It returns pointers to the table's rows, not copies.
 * FillTier adds what depends on the moment, such as the days left on a card or the rate of an
 * activity.
 */
#include "client/ui/recharge/tiers.h"

#include <algorithm>
#include <tuple>

#include "client/core/server_areas.h"
#include "common/model/user/user.h"
#include "common/systems/recharge/recharge_system.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

enum WidgetTag {
    kIcon = 1,
    kName = 3,
    kDescription = 4,
    kPrice = 5,
    kTag = 6,
    kTagText = 7,
    kDaysLeft = 8,
    kNote = 96,
    kNoteText = 97,
};

constexpr float kNameWidth = 270;
constexpr float kNameWidthBesideDays = 180;
constexpr float kNoteWidth = 88;

using Tiers = std::vector<const SRecharge*>;

// Compares in descending order: activities first, then more days, then the higher price. An
// activity for 6 comes before a card of 30 days, and that before an offer for 648 without days.
bool sortRecharge(const SRecharge* first, const SRecharge* second) {
    const auto rank = [](const SRecharge& tier) {
        return std::tuple(tier.type == kActivityOffer, tier.days, tier.price);
    };
    return rank(*first) > rank(*second);
}

std::optional<int> CardDaysLeft(const SRecharge& tier) {
    constexpr uint32_t kSecondsPerDay = 86400;
    const SMonthRecharge* card = GetUser() ? &GetUser()->GetRecharge().GetMonthRecharge() : nullptr;
    // The player has one card record, so its kind must match this offer. An expired card is ruled
    // out here, before the end time is used in a subtraction.
    if (!card || !tier.IsCard() || card->kind != tier.type || card->endTime <= GetServerTime()) return std::nullopt;
    // Whole days, rounded down: 216000 seconds are 2.5 days and count as 2, and with 30 extra days
    // the result is 32.
    return (card->endTime - GetServerTime()) / kSecondsPerDay + card->extraDays;
}

std::string NoteOf(const SRecharge& tier) {
    const SActivityRecharge* activity = RechargeSystem_Shared()->HaveRechargeActivity(tier.id);
    // A note in the table takes precedence. Just an activity without one gets a text made from its
    // current rate.
    if (!tier.note.empty() || tier.type != kActivityOffer || !activity) return tier.note;
    return FormatText(LanStringFind("UI_RECHARGE_ACTIVITY"), activity->rate * 100);
}

}  // namespace

std::vector<const SRecharge*> ListTiers(const CGameUser& user) {
    const CGameSysRecharge& rules = *RechargeSystem_Shared();
    Tiers tiers;
    Tiers onlyOnce;
    for (const SRecharge* tier : rules.GetAllRecharge()) {
        // A one-time offer is listed while this player can still buy it, and an activity while it
        // is running. All others are always listed.
        if (tier->type == kOneTimeOffer) {
            if (rules.CanRecharegeOne(user, *tier)) onlyOnce.push_back(tier);
        } else if (tier->type != kActivityOffer || rules.HaveRechargeActivity(tier->id)) {
            tiers.push_back(tier);
        }
    }
    std::stable_sort(tiers.begin(), tiers.end(), sortRecharge);
    std::stable_sort(onlyOnce.begin(), onlyOnce.end(),
                     [](const SRecharge* first, const SRecharge* second) { return first->price > second->price; });
    // They go to the positions 1, 3, 5 and so on: A B C and X Y become A X B Y C. If the others
    // run out, min puts the rest at the end, so A and X Y become A X Y.
    for (size_t i = 0; i < onlyOnce.size(); ++i) {
        tiers.insert(tiers.begin() + std::min(2 * i + 1, tiers.size()), onlyOnce[i]);
    }
    // The offers of the channel come last, in their own order. Unknown ids and offers that are
    // already listed are skipped.
    for (const int32_t offerId : GetChannelRecharge()) {
        const SRecharge* tier = rules.GetRecharge(offerId);
        if (tier && std::find(tiers.begin(), tiers.end(), tier) == tiers.end()) tiers.push_back(tier);
    }
    return tiers;
}

// Optional parts are explicitly shown or hidden, so a cell that held another offer before keeps
// nothing of it.
void FillTier(CWidgets& cell, const SRecharge& tier) {
    cell.Get<ImageView>(kIcon).SetFrame(tier.icon);
    cell.SetText(kName, tier.name);
    cell.SetText(kDescription, tier.description);
    cell.SetText(kPrice, FormatText(LanStringFind("UI_COST_RMB"), tier.price));

    const std::optional<int> daysLeft = CardDaysLeft(tier);
    cell.Show(kDaysLeft, daysLeft.has_value());
    if (daysLeft) cell.Format(kDaysLeft, *daysLeft);
    // The days stand beside the name and leave it less room.
    FitWidth(cell.Get(kName), daysLeft ? kNameWidthBesideDays : kNameWidth);

    const std::string note = NoteOf(tier);
    cell.Show(kNote, !note.empty());
    cell.SetText(kNoteText, note);
    FitWidth(cell.Get(kNoteText), kNoteWidth);

    cell.Show(kTag, !tier.tag.empty());
    if (tier.tag.empty()) return;
    cell.Get<ImageView>(kTag).SetFrame(tier.tag);
    cell.SetText(kTagText, tier.tagText);
}
