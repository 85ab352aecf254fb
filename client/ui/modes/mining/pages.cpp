/*
 * Builds the pages of the mining hall from the user's mines and raid, as pictures whose buttons
 * lead to the hall, to the pop-up with the fighters or straight to a request. MakeMiningPages
 * picks the page class by the state of each mine and of the raid, and pairs the node with the data
 * for the line below it. The buttons hold a reference to the hall, which therefore has to outlive
 * the pages, but they hold only the ids of mines. HideCollecting later finds the parts to hide by
 * the tags that they got here.
 */
#include "client/ui/modes/mining/pages.h"

#include <algorithm>

#include "client/systems/mining_client.h"
#include "client/ui/framework/press.h"
#include "client/ui/kit/actions.h"
#include "client/ui/kit/ui_text.h"
#include "client/ui/modes/mining/choose.h"
#include "client/ui/modes/mining/hall.h"
#include "client/ui/modes/mining/rivals.h"
#include "common/model/arithmetic.h"
#include "common/model/user/user.h"
#include "common/systems/mining/user_mining.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

enum ETag { kCollectTag = 1, kArrowTag };

constexpr Vec2 kCart{420, 190};
constexpr Vec2 kBelowCart{420, 72};
constexpr Vec2 kCollect{420, 322};
constexpr Vec2 kAboveCart{420, 322};
constexpr Vec2 kAboveCollect{420, 412};

// A gallery with something to touch in it.
class CMiningPage : public Node {
public:
    explicit CMiningPage(const char* gallery) : Node(kMiningPageSize) { Put<Sprite>(At(Middle()), gallery); }

protected:
    // Any kind other than kGold gets the second picture, and PutCart makes the same choice.
    explicit CMiningPage(int mineKind) : CMiningPage(mineKind == CGsMiningInfoOne::kGold ? "ui_43.png" : "ui_42.png") {}

    Node& PutCart(int mineKind) {
        return Put<Sprite>(At(kCart).Scale(1.1f), mineKind == CGsMiningInfoOne::kGold ? "ui_46.png" : "ui_47.png");
    }
    void PutArrow(Vec2 place) {
        Node& arrow = Put<Sprite>(At(place).Tag(kArrowTag), "decorate_105.png");
        arrow.SetRotation(90);
        Bob(arrow, {0, 16});
    }
    // Places the arrow too, 90 above the sprite. The sprite is returned so that a page can make it
    // a button or leave it as a mere sign.
    Node& PutCollect() {
        PutArrow(kAboveCollect);
        return Put<Sprite>(At(kCollect).Scale(0.9f).Tag(kCollectTag), "decorate_239.png");
    }
    Node& PutPlate(Vec2 place, const char* textKey, Color color, float fontSize) {
        Node& plate = Put<Sprite>(At(place), "decorate_51.png");
        auto& text =
            plate.Put<CGameUiText>(At(plate.Middle()), LanStringFind(textKey), TextStyle(fontSize, color).Outlined());
        // The text is centred and gets the plate's width less 30, which leaves 15 free on each
        // side.
        FitWidth(text, plate.Width() - 30);
        return plate;
    }
};

class CGamMiningMainUI : public CMiningPage {
public:
    explicit CGamMiningMainUI(CGamMiningBackUI& hall) : CMiningPage("ui_41.png") {
        PutChoice(270, "decorate_228.png", "UI_MINING_ZHANLIN", [&hall] { ChooseMine(hall); });
        PutChoice(570, "decorate_230.png", "UI_MINING_SERACH", [&hall] { hall.Send_SearchMining(); });
    }

private:
    // The picture and the plate below it are separate buttons with the same action, so a touch on
    // the name works as well.
    void PutChoice(float x, const char* frame, const char* textKey, const std::function<void()>& action) {
        MakeButton(Put<Sprite>(At(x, 270), frame), action);
        MakeButton(PutPlate({x, 168}, textKey, {252, 212, 162}, 26), action);
    }
};

class CGamMiningUI : public CMiningPage {
public:
    CGamMiningUI(CGamMiningBackUI& hall, const CGsMiningInfoOne& mine) : CMiningPage(int{mine.kind}) {
        // The id is copied because the mine may have been replaced or removed by the time of the
        // touch. ShowMiners looks it up again.
        MakeButton(PutCart(mine.kind), [&hall, id = mine.id] { ShowMiners(hall, id); });
        PutPlate(kBelowCart, "UI_MINING_ZHAN", {120, 236, 96}, 24);
    }
};

class CGamMiningRewardUI : public CMiningPage {
public:
    explicit CGamMiningRewardUI(const CGsMiningInfoOne& mine) : CMiningPage(int{mine.kind}) {
        PutCart(mine.kind);
        MakeButton(PutCollect(), [id = mine.id] { MiningSystem()->Send_MiningReward(id); });
    }
};

class CGamMiningPlunderUI : public CMiningPage {
public:
    CGamMiningPlunderUI(CGamMiningBackUI& hall, const CGsMiningInfoOne& mine) : CMiningPage(int{mine.kind}) {
        // No id is needed here, since the user has a single raid target and AttackMine reads it
        // afresh.
        MakeButton(PutCart(mine.kind), [&hall] { AttackMine(hall); });
        PutArrow(kAboveCart);
    }
};

// A touch anywhere takes the reward.
class CGamMiningPlunderRewardUI : public CMiningPage {
public:
    CGamMiningPlunderRewardUI(CGamMiningBackUI& hall, int mineKind) : CMiningPage(mineKind) {
        PutCart(mineKind);
        // This is only a sign, as the whole page is the button. Its tag still matters, because
        // HideCollecting looks for it.
        PutCollect();
        MakeButton(*this, [&hall] { hall.CollectPlunder(); }, {1});
    }
};

// Keeps a page from showing nothing: an amount of 0.4 is shown as 1, while 7.9 is shown as 7.
int AtLeastOne(double amount) {
    return std::max(1, Truncate(amount));
}

}  // namespace

std::vector<MiningPosInfo> MakeMiningPages(CGamMiningBackUI& hall, CGameUser& user) {
    std::vector<MiningPosInfo> pages;
    CUserMiningInfo& mining = user.GetMining();
    for (CGsMiningInfoOne& mine : mining.mines) {
        if (mine.IsEmpty()) continue;
        // This works on the mine in place, which is why the user is not const here. It has to come
        // before mine.reward is read for the page below.
        CGsMiningMgr::ComputeReward(mine);
        Ref<Node> page;
        // A mine whose end is exactly now counts as finished: with an end time of 1000, the
        // working page is made at 999 and the reward page at 1000. The choice is made once, so a
        // page does not change when the time runs out; the pages have to be made again.
        if (mine.endTime <= GetServerTime()) {
            page = create<CGamMiningRewardUI>(mine);
        } else {
            page = create<CGamMiningUI>(hall, mine);
        }
        pages.push_back({MiningPosInfo::kMine, mine.kind, mine.endTime, AtLeastOne(mine.reward), page});
    }
    const CSelfPlunderInfo& plunder = mining.plunder;
    // A target that is still to be fought comes before loot, so there is at most one page for the
    // raid.
    if (plunder.targetId != 0) {
        // A raid takes only a share of the yield. With a yield of 200 and a rate of 0.25, the line
        // would show 50.
        const int amount = AtLeastOne(plunder.mine.reward * CGsMiningMgr::GetPlunderRate());
        pages.push_back(
            {MiningPosInfo::kPlunder, plunder.mine.kind, 0, amount, create<CGamMiningPlunderUI>(hall, plunder.mine)});
    } else if (!plunder.reward.IsEmpty()) {
        pages.push_back({MiningPosInfo::kReward, plunder.reward.kind, 0, plunder.reward.amount,
                         create<CGamMiningPlunderRewardUI>(hall, int{plunder.reward.kind})});
    }
    // This page is added whatever the user owns, so the result is never empty.
    pages.push_back({MiningPosInfo::kMain, 0, 0, 0, create<CGamMiningMainUI>(hall)});
    return pages;
}

// Pages without these parts are left as they are. The nodes are only hidden and stay in the tree.
void HideCollecting(Node& page) {
    for (const int tag : {kCollectTag, kArrowTag}) {
        if (Node* node = page.Child(tag)) node->SetVisible(false);
    }
}
