#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "common/model/reward.h"
#include "common/protocol/misc.h"
#include "common/world/message.h"

// The draws' messages in the game system "misc".

enum ELotteryKind : uint8_t { kGoldLottery, kDiamondLottery, kVipLottery };

enum EVipLotteryError : uint8_t {
    kVipLotteryAllowed,
    kVipLotteryVipTooLow,
    kVipLotteryNoDiamonds,
    kVipLotteryFailed,
    kVipLotteryOutdated,  // other heroes are drawn by now
};

// A prize. For a hero that the player already has, this many soul stones.
struct SLotteryItem {
    int32_t id = 0;  // of the item, or the reward code of the hero
    uint8_t count = 0;
    uint8_t owned = 0;

    int32_t HeroId() const { return SReward{id}.HeroId(); }  // 0 for an item
};

struct SDraw {
    ELotteryKind kind = kGoldLottery;
    uint8_t freeGoldDraws = 0;        // left today; only of the gold draw
    std::vector<SLotteryItem> items;  // none for a refusal

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << kind;
        if (kind == kGoldLottery) packet << freeGoldDraws;
        SerializeList<uint8_t>(packet, items, [&packet](SLotteryItem& item) {
            packet << item.id << item.count;
            if (item.HeroId() != 0) packet << item.owned;
        });
        return !packet.IsError();
    }
};

struct SVipDraw {
    EVipLotteryError error = kVipLotteryAllowed;
    std::array<SLotteryItem, 6> items;  // only without one

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << error;
        for (SLotteryItem& item : items) {
            if (error == kVipLotteryAllowed) packet << item.id << item.count << item.owned;
        }
        return !packet.IsError();
    }
};

struct SVipPeriod {
    uint16_t number = 0;
    std::array<uint32_t, 4> heroes{};  // npc ids

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << number << heroes).IsError(); }
};

namespace s2c_lottery {
template <class... Fields>
using Message = SystemMessage<kMiscSystemName, Fields...>;

constexpr Message<SDraw> kDrawn{104};
constexpr Message<SVipDraw> kVipDrawn{126};
constexpr Message<SVipPeriod> kVipPeriod{127};
}  // namespace s2c_lottery

namespace c2s_lottery {
template <class... Fields>
using Request = SystemRequest<kMiscSystemName, Fields...>;

constexpr Request<ELotteryKind, bool> kDraw{104, s2c_lottery::kDrawn};  // kind, ten at once
constexpr Request<uint16_t> kVipDraw{120, s2c_lottery::kVipDrawn};      // the period whose heroes the player has seen
}  // namespace c2s_lottery
