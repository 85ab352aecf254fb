// Codes that bring a gift. Any other code that begins with PAY replaces a store: it books the payment for an offer.

#include "common/protocol/gift_code.h"

#include <algorithm>
#include <charconv>
#include <set>
#include <string_view>

#include "common/data/res_table.h"
#include "common/systems/misc/profile_rules.h"
#include "common/world/game_host.h"
#include "localserver/game/recharge.h"
#include "localserver/realm/realm.h"
#include "localserver/realm/stored.h"
#include "qo_lib/log.h"
#include "qo_lib/time.h"

namespace localserver {
namespace {

constexpr std::string_view kPayment = "PAY";

// A row of gift_codes.csv.
struct GiftCode {
    uint32_t id = 0;
    std::string code;
    std::string rewards;
    std::string counts;
    int uses = 0;  // by all players together
    // The first second at which the code works; until is the first at which it no longer does.
    uint32_t from = 0;
    uint32_t until = 0;
    bool channelOnly = false;
};

// The field is a template argument, so that one reader serves both columns with a time and still
// fits the table as a plain function.
template <uint32_t GiftCode::*kMoment>
void ReadMoment(const qo_lib::QoCsvValue& cell, GiftCode& gift) {
    gift.*kMoment = static_cast<uint32_t>(qo_lib::QoTime(cell.Str()).seconds);
}

// Ties the column headings of the file to the fields. A heading renamed in one place must be
// renamed in the other.
const Column<GiftCode> kColumns[] = {
    {"ID", &GiftCode::id},
    {"code", &GiftCode::code},
    {"reward", &GiftCode::rewards},
    {"num", &GiftCode::counts},
    {"uses", &GiftCode::uses},
    {"from", ReadMoment<&GiftCode::from>},
    {"until", ReadMoment<&GiftCode::until>},
    {"channelOnly", &GiftCode::channelOnly},
};
using GiftCodeTable = CColumnTable<GiftCode, kColumns>;

// Phones may capitalise the first letter, and add a space after a word.
std::string Plain(const std::string& code) {
    std::string plain = VisiblePart(code);
    // Only the letters a to z are changed, so the bytes of any other characters stay as they are,
    // whatever the locale.
    std::transform(plain.begin(), plain.end(), plain.begin(),
                   [](char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c; });
    return plain;
}

// Use sorts what was typed into a listed code or a payment. A listed code is checked, booked as
// used and granted; a payment goes to Recharge, which decides on the offer.
class GiftCodes : public Feature {
    bool Start() override {
        Serve(c2s_gift_code::kUse, &GiftCodes::Use);
        if (!LoadTable(m_codes, "gift_codes.csv", ETexts::kNone)) return false;
        std::set<std::string> known;
        for (const GiftCode* row : m_codes->Rows()) {
            // Compared in the plain form, so two codes that differ only in case are duplicates
            // too. They are logged, but don't keep the feature from starting.
            if (known.insert(Plain(row->code)).second) continue;
            qo_lib::qoLog().Error("gift_codes.csv: only the first code %s can be used", row->code.c_str());
        }
        return true;
    }

    Reply Use(Player& player, const std::string& typed) {
        const std::string code = Plain(typed);
        // The table is searched first, so a listed code wins even if it begins like a payment.
        // Otherwise PAY12 is taken as a payment for offer 12.
        const GiftCode* gift = FindRowIf(m_codes, [&code](const GiftCode& row) { return Plain(row.code) == code; });
        const bool isPayment = !gift && code.compare(0, kPayment.size(), kPayment) == 0;
        if (isPayment) return Pay(player, code.substr(kPayment.size()));
        // Without a row Check is not called, as it needs one. An error of zero means that the code
        // may be used.
        if (const CardTypeError error = gift ? Check(player, *gift) : kCardNotFound) return Refused(error);

        // Both records are made before the gift is handed out: one counts towards the limit for
        // all players, the other keeps this role from using the code twice.
        ++m_uses[gift->id];
        m_usedBy[player.roleId].push_back(gift->id);
        // First, because the client only presents a hero as new before the player has it.
        player.Send(s2c_gift_code::kUsed, SGiftCodeAnswer{kCardOk, gift->rewards, gift->counts});
        (void)Grant(player, PairRewards(gift->rewards, gift->counts));
        return Reply::None();
    }

    // The order decides which reason the player sees. Someone who has used a code is told so even
    // after it has run out.
    CardTypeError Check(const Player& player, const GiftCode& gift) {
        const std::vector<uint32_t>& used = m_usedBy[player.roleId];
        if (std::count(used.begin(), used.end(), gift.id)) return kCardHaveGot;
        if (gift.channelOnly && !player.account.IsOfChannel()) return kCardOtherChannel;
        if (GetServerTime() < gift.from) return kCardNotTime;
        if (GetServerTime() >= gift.until) return kCardOverTime;
        // The limit is reached when the count equals it, so a row with 0 uses can't be used at
        // all.
        return m_uses[gift.id] >= gift.uses ? kCardUsedUp : kCardOk;
    }

    Reply Pay(Player& player, const std::string& offer) {
        uint32_t offerId = 0;
        const char* const end = offer.data() + offer.size();
        const auto read = std::from_chars(offer.data(), end, offerId);
        // The whole rest must be a number that fits 32 bits. An empty rest, 12X, -1 and a number
        // too large are all refused as unknown codes.
        if (read.ec != std::errc() || read.ptr != end) return Refused(kCardNotFound);

        int diamonds = 0;
        switch (GetRealm().features.Get<Recharge>().Book(player, offerId, diamonds)) {
            case Payment::kBooked:
                // The same form as for a gift, with the kind of reward and the amount as text. The
                // amount was filled in by Book, and nothing is granted here.
                return Reply(s2c_gift_code::kUsed,
                             SGiftCodeAnswer{kCardOk, std::to_string(kRewardDiamonds), std::to_string(diamonds)});
            case Payment::kBoughtBefore:
                return Refused(kCardHaveGot);
            case Payment::kCardStillRuns:
                return Refused(kCardNotTime);
            case Payment::kUnknownOffer:
                // An unknown offer gets the same answer as a code that can't be read.
                break;
        }
        return Refused(kCardNotFound);
    }

    static Reply Refused(CardTypeError error) { return Reply(s2c_gift_code::kUsed, SGiftCodeAnswer{error, {}, {}}); }

    std::unique_ptr<GiftCodeTable> m_codes;
    Stored<int32_t> m_uses{*this, "uses"};                    // by the id of the code
    Stored<std::vector<uint32_t>> m_usedBy{*this, "usedBy"};  // by the id of the role
};

const FeatureEntry g_giftCodes("gift_code", Make<GiftCodes>);

}  // namespace
}  // namespace localserver
