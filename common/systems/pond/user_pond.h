#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace qo_lib {
class QoDict;
class QoPacket;
}  // namespace qo_lib

// One shell of the pond, as the script describes it.
struct SShellData {
    enum Currency { kGold = 1, kDiamonds = 2 };

    uint8_t lostMin = 0;
    uint8_t lostMax = 0;
    float rate = 0;
    int currency = 0;
    int price = 0;
    int itemType = 0;
};

// A player's day at the pond, where five shells are opened in turn.
class CUserPond {
public:
    static constexpr uint8_t kShells = 5;
    static constexpr size_t kMaxGotItems = 20;

    struct GotItem {
        int32_t itemId = 0;
        uint8_t count = 0;
    };

    static bool GetCurShellData(int shell, SShellData& data);  // a script error leaves the data unchanged

    void ResetShellIdx() { shellIndex = 1; }
    void NextShellIdx();
    void EverydayReset();
    void UserResetCount(uint8_t count) { resets += count; }
    void AddResetCount();  // gives one back
    void AddBuyCount(uint8_t count) { purchases += count; }
    void AddLostCount(uint8_t count) { lostCount += count; }
    void ResetNeedLostCount(uint8_t count) { needLostCount = count; }
    void AddEveryDayCount(int32_t count);
    void AddGetItemData(int32_t itemId, uint8_t count);

    bool Serialize(qo_lib::QoPacket& packet);
    bool Load(qo_lib::QoDict& record);
    bool Save(qo_lib::QoDict& record);

    uint8_t shellIndex = 1;
    uint8_t resets = 0;  // used today
    uint8_t lostCount = 0;
    uint8_t needLostCount = 0;
    uint8_t purchases = 0;          // resets bought today
    int32_t dayCount = 0;           // shells opened today
    std::vector<GotItem> gotItems;  // oldest first

private:
    void DropOldestItems();
};
