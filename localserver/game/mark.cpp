// A player's two marks: what they cost, and what a wash offers.

#include "common/protocol/mark.h"

#include "common/model/item/bags.h"
#include "common/model/record/stored_fields.h"
#include "common/model/user/user.h"
#include "common/systems/mark/mark_system.h"
#include "localserver/realm/feature.h"

namespace localserver {
namespace {

using Marks = CGsMarkMgr;

// Handles the client's requests to engrave, clear, level up and wash a player's marks, and stores
// the marks with the user. Each request first looks up the mark through FindOpen or FindEngraved,
// then checks the conditions and the price, and only then pays and changes the mark through the
// functions of Marks. A wash takes two requests: Wash pays and leaves its results pending in the
// mark, and Settle keeps or drops them. Until then, the mark can't be washed again.
class Mark : public Feature {
    bool Start() override {
        Serve(c2s_mark::kEngrave, &Mark::Engrave);
        Serve(c2s_mark::kClear, &Mark::Clear);
        Serve(c2s_mark::kLevelUp, &Mark::LevelUp);
        Serve(c2s_mark::kWash, &Mark::Wash);
        Serve(c2s_mark::kSettle, &Mark::Settle);
        return true;
    }

    // The same lambda writes and reads the block, so the order of its fields is the stored format.
    // The attributes of a mark are computed anew after it has been read successfully, and only if
    // it is engraved.
    void Keep(CGameUser& user, CStoredFields& fields) override {
        fields.Form("marks", [&user](QoPacket& block) {
            uint8_t version = 1;  // there is only one
            block << version;
            for (MarkUserInfo& mark : user.GetMarks()) {
                if (mark.SerializeDB(block) && block.IsReading() && mark.IsOpen()) Marks::GetMarkAttrAttr(mark);
            }
        });
    }

    // They are not part of the user's form.
    void OnWholeUser(Player& player) override { player.Send(s2c_mark::kInfo, player.user->GetMarks()); }

    // The mark at a place that the player has unlocked, or null.
    static MarkUserInfo* FindOpen(const Player& player, int place) {
        const CGameUser& user = *player.user;
        // The right mark has a required level of its own; the other place uses the general entry
        // level.
        const int level = Marks::Setting(place == kRightMark ? "right_open_level" : "enter_level");
        const bool isOpen = Marks::CheckEnter(user) == kMarkOk && user.GetLevel() >= level;
        return isOpen ? Marks::FindMark(user, place) : nullptr;
    }
    // Unlike FindOpen, this also returns null for an unlocked place that has no engraving yet.
    static MarkUserInfo* FindEngraved(const Player& player, int place) {
        MarkUserInfo* mark = FindOpen(player, place);
        return mark && mark->IsOpen() ? mark : nullptr;
    }

    Reply Engrave(Player& player, EMarkPlace place, uint8_t type) {
        const MarkUserInfo* mark = FindOpen(player, place);
        // The sum minus one place gives the other: for kLeftMark, kRightMark remains. The two
        // marks may not share a type.
        const MarkUserInfo* other = Marks::FindMark(*player.user, kLeftMark + kRightMark - place);
        if (other && other->type == type) return Refuse(player, "MARK_TYPE_IN_USE", Reply::None());
        if (!mark || mark->IsOpen() || type < 1 || type > Marks::kTypes) {
            return Refuse(player, "MSG_NOT_POSSIBLE", Reply::None());
        }
        Marks::Engrave(*player.user, place, type);
        return Reply(s2c_mark::kEngraved, place, type);
    }

    Reply Clear(Player& player, EMarkPlace place) {
        const MarkUserInfo* mark = FindEngraved(player, place);
        if (!mark || mark->level < Marks::Setting("clear_level")) {
            return Impossible(player, Reply(s2c_mark::kCleared, place, kMarkLacksUserLevel));
        }
        // The price depends on the mark's level, so it is taken before Clear changes the mark.
        const int price = Marks::GetMarkClearCost(mark->level);
        if (player.user->data.diamonds < price) {
            return Refuse(player, "MARK_LACKS_DIAMONDS", Reply(s2c_mark::kCleared, place, kMarkLacksDiamonds));
        }
        player.user->RemoveDiamond(price);
        Marks::Clear(*player.user, place);
        return Reply(s2c_mark::kCleared, place, kMarkOk);
    }

    Reply LevelUp(Player& player, EMarkPlace place) {
        const MarkUserInfo* mark = FindEngraved(player, place);
        if (!mark || mark->level >= Marks::Setting("max_level")) {
            return Impossible(player, Reply(s2c_mark::kLevelledUp, place, kMarkLacksUserLevel));
        }
        const EMarkError error = Marks::CheckUpLevel(*player.user, *mark);
        if (error == kMarkOk) {
            // Paying comes before the raise, because the price is that of the level the mark is
            // leaving.
            Pay(*player.user, Marks::GetMarkUpCost(mark->level));
            Marks::RaiseLevel(*player.user, place);
        }
        return Reply(s2c_mark::kLevelledUp, place, error);
    }

    Reply Wash(Player& player, EMarkPlace place, EMarkWash mode) {
        const CGameUser& user = *player.user;
        MarkUserInfo* mark = FindEngraved(player, place);
        // The VIP level must exceed the setting: with a setting of 3, washing for diamonds starts
        // at VIP 4.
        const bool isMode =
            mode == kWashForGold || (mode == kWashForDiamonds && user.GetVipLevel() > Marks::Setting("wash_vip"));
        const bool isReady = mark && !mark->washPending && !mark->IsFullyWashed();
        if (!isMode || !isReady || mark->level < Marks::Setting("wash_level")) {
            return Impossible(player, Reply(s2c_mark::kWashed, SMarkWash{place, kMarkLacksUserLevel, {}}));
        }
        const EMarkError error = Marks::CheckWash(user, *mark, mode);
        if (error != kMarkOk) return Reply(s2c_mark::kWashed, SMarkWash{place, error, {}});

        // The price names both currencies, and the one that the mode doesn't use is set to 0. With
        // 100 gold, 5 diamonds and 2 items, a wash for gold takes 100 gold and 2 items.
        SMarkPrice price = Marks::GetMarkWashCost(mark->level);
        (mode == kWashForGold ? price.diamonds : price.gold) = 0;
        Pay(*player.user, price);
        mark->washPending = 1;
        for (MarkUserInfo::Entry& entry : mark->entries) {
            // The result lies beside the washed value without replacing it, so that Settle can
            // still go either way.
            entry.washResult = Marks::GetMarkWashAttr(mode, entry.washedValue, entry.potential, mark->level);
        }
        return Reply(s2c_mark::kWashed, SMarkWash{place, kMarkOk, *mark});
    }

    Reply Settle(Player& player, EMarkPlace place, EWashChoice choice) {
        const MarkUserInfo* mark = FindEngraved(player, place);
        // With nothing pending, as when the request comes twice, there is no answer and no change.
        if (!mark || !mark->washPending) return Reply::None();
        Marks::SettleWash(*player.user, place, choice == kKeepWash);
        return Reply(s2c_mark::kSettled, place, choice);
    }

    // Nothing is checked here, so callers must have made sure that the user can afford the price.
    static void Pay(CGameUser& user, const SMarkPrice& price) {
        user.RemoveMoney(price.gold);
        user.RemoveDiamond(price.diamonds);
        user.GetBags().SubItemCount(Marks::Setting("item_id"), price.items, kItemLogNone);
    }

    // For what the window does not offer. The code says nothing there, so the toast does.
    static Reply Impossible(Player& player, const Reply& answer) { return Refuse(player, "MSG_NOT_POSSIBLE", answer); }
};

const FeatureEntry g_mark("mark", Make<Mark>);

}  // namespace
}  // namespace localserver
