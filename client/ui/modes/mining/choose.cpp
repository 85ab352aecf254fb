/*
 * Asks in two windows what a mine should yield and for how long, then opens the choice of a
 * line-up. ChooseMine adds the first window to the hall; a tap there closes it and adds the second
 * to the same parent, carrying the kind of mine along. The second passes that kind and the chosen
 * duration to ChooseLineUp.
 */
#include "client/ui/modes/mining/choose.h"

#include "client/systems/mining_client.h"
#include "client/ui/framework/base_layer.h"
#include "client/ui/line_up/line_up.h"
#include "common/systems/mining/mine.h"

using namespace engine;

namespace {

constexpr int kInFront = 10;

// For how long.
class CGamMiningChoose2 : public CGameBaseLayer {
public:
    explicit CGamMiningChoose2(int mineKind) : m_mineKind(mineKind) {}

    bool init() override {
        enum WidgetTag { kClose = 1, kFirst = 43, kSecond = 45, kThird = 64 };
        constexpr struct {
            WidgetTag choice;
            int plate, caption;
            int unit;  // in minutes
        } kChoices[] = {{kFirst, 75, 69, 1}, {kSecond, 76, 70, 60}, {kThird, 77, 71, 60}};

        LoadPlist({"res/plist/mining_4.plist"});
        if (!MiningSystem() || !LoadLayout("res/mining_choose2.ExportJson")) return false;
        SetReturn(&Get(kClose));
        const std::vector<int>& minutes = MiningSystem()->GetWorkMinutes();
        for (size_t index = 0; index < std::size(kChoices); ++index) {
            const auto& choice = kChoices[index];
            // A shorter list hides the buttons left over; durations after the third are not
            // offered.
            Show(choice.choice, index < minutes.size());
            if (index >= minutes.size()) continue;
            // 480 minutes with a unit of 60 are shown as 8, and a remainder is dropped.
            Format({choice.choice, choice.plate, choice.caption}, minutes[index] / choice.unit);
            OnTap(choice.choice, [this, index] {
                CloseSoon();
                // The duration is passed as its index in GetWorkMinutes(), not in minutes, so
                // buttons and list must keep the same order.
                ChooseLineUp({kLineUpMine, m_mineKind, static_cast<int32_t>(index)});
            });
        }
        return HasAllWidgets();
    }

private:
    const int m_mineKind;
};

// What the mine should yield.
class CGamMiningChoose1 : public CGameBaseLayer {
public:
    bool init() override {
        enum WidgetTag { kClose = 1, kGold = 43, kItems = 45 };
        LoadPlist({"res/plist/mining_4.plist"});
        if (!LoadLayout("res/mining_choose1.ExportJson")) return false;
        SetReturn(&Get(kClose));
        OnTap(kGold, [this] { Choose(CGsMiningInfoOne::kGold); });
        OnTap(kItems, [this] { Choose(CGsMiningInfoOne::kItems); });
        return HasAllWidgets();
    }

private:
    void Choose(int mineKind) {
        CloseSoon();
        // Relies on CloseSoon leaving this window in its parent for the moment, since the parent
        // is asked for after it.
        if (Parent()) Parent()->Add(create<CGamMiningChoose2>(mineKind), kInFront);
    }
};

}  // namespace

void ChooseMine(CGameBaseLayer& hall) {
    hall.Add(create<CGamMiningChoose1>(), kInFront);
}
