// An open window shows the same as if it were opened again, whatever has happened to the player in the meantime. What
// the player has scrolled to, typed and chosen stays.

#include <algorithm>
#include <cmath>

#include "client/systems/family_client.h"
#include "client/systems/sync/sync_system.h"
#include "common/protocol/sync.h"
#include "common/systems/item/item_system.h"
#include "engine/figures/armature.h"
#include "engine/pictures/sprite.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/tree/gauge.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/image_view.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"
#include "tests/client/ui/every_window.h"

namespace {

using engine::Node;
using engine::ScrollView;
using engine::Vec2;
using localserver::Gift;

constexpr size_t kParts = 8;

// Its parameter says which part of the windows it looks at, so that the parts run side by side.
class OpenWindowsTest : public OnlineTest, public testing::WithParamInterface<size_t> {
protected:
    using Looks = std::vector<std::string>;  // of all that can be seen, from back to front
    using Path = std::vector<size_t>;        // from a window to one of its widgets, as places among the children

    struct Change {
        const char* name;
        void (OpenWindowsTest::*happen)();
    };
    static const std::vector<Change> kLevels;
    static const std::vector<Change> kReconnect;
    static const std::vector<Change> kAllChanges;

    // Of a window: the first one, or that to which a tab leads.
    struct SPage {
        EFUNC_TYPE window;
        Path tab;
    };

    void CheckEveryWindow(const std::vector<Change>& changes) {
        int checked = 0;
        const std::vector<EFUNC_TYPE> ids = CWindowRegistration::Ids();
        for (size_t i = GetParam(); i < ids.size(); i += kParts) {
            const EFUNC_TYPE id = ids[i];
            if (!Open({id, {}})) continue;  // its gate is closed to this player
            std::vector<SPage> pages = {{id, {}}};
            for (const Path& tab : Tabs(id)) pages.push_back({id, tab});
            for (const SPage& page : pages) Check(page, changes);
            ++checked;
        }
        EXPECT_GT(checked, 4);
    }

    void Check(const SPage& page, const std::vector<Change>& changes) {
        bool isOpen = false;
        for (const Change& change : changes) {
            SCOPED_TRACE(testing::Message() << "window " << page.window << (page.tab.empty() ? "" : ", another tab")
                                            << ", after " << change.name);
            if (!isOpen && !Open(page)) return;
            BeginSomething(page.window);
            const std::vector<Vec2> scrolled = Scrolled(page.window);
            (this->*change.happen)();
            const Looks open = AtRest(page.window);
            isOpen = FindWindow(page.window);
            if (!isOpen) continue;  // what it was about is gone

            const std::vector<Vec2> stillScrolled = Scrolled(page.window);
            EXPECT_TRUE(IsKept(scrolled, stillScrolled)) << "A list has jumped.";
            isOpen = Open(page);
            ASSERT_TRUE(isOpen);
            BeginSomething(page.window);
            ScrollTo(page.window, stillScrolled);
            EXPECT_EQ(Difference(open, AtRest(page.window)), "");
        }
    }

    bool Open(const SPage& page) {
        for (const EFUNC_TYPE id : CWindowRegistration::Ids()) Windows()->DropFunction(id);
        qo_lib::qoRandomSeed(1);
        if (!OpenWithSample(page.window)) Enter(page.window);
        AtRest(page.window);
        if (page.tab.empty() || !FindWindow(page.window)) return FindWindow(page.window);
        const engine::Ref<engine::ImageView> tab(dynamic_cast<engine::ImageView*>(FindNode(page)));
        if (!tab) return false;
        const engine::Rect before = tab->GetFrame().area;
        Tap(*tab);
        AtRest(page.window);
        return FindWindow(page.window) && !(tab->GetFrame().area == before);  // it may be refused
    }
    static Node* FindNode(const SPage& page) {
        Node* node = FindWindow(page.window);
        for (const size_t place : page.tab) {
            if (!node || place >= node->ChildCount()) return nullptr;
            node = node->Children()[place].Get();
        }
        return node;
    }

    // A tab shows at once that a finger is on it, and is what it was when the finger goes elsewhere.
    std::vector<Path> Tabs(EFUNC_TYPE id) {
        constexpr uint32_t kPause = 325;  // or the hub takes it for a double tap
        constexpr Vec2 kElsewhere{-500, -500};
        std::vector<Path> tabs;
        for (const Path& path : TouchablePictures(*FindWindow(id))) {
            const engine::Ref<engine::ImageView> picture(dynamic_cast<engine::ImageView*>(FindNode({id, path})));
            if (!picture || !picture->IsShown()) continue;
            const engine::Rect before = picture->GetFrame().area;
            Pass(kPause);
            host.Press(picture->ToWorld(picture->Middle()));
            if (!(picture->GetFrame().area == before)) tabs.push_back(path);
            host.Move(kElsewhere);
            host.Lift(kElsewhere);
        }
        return tabs;
    }
    static std::vector<Path> TouchablePictures(const Node& node) {
        std::vector<Path> paths;
        if (!node.IsVisible()) return paths;
        const auto* picture = dynamic_cast<const engine::ImageView*>(&node);
        if (picture && picture->IsTouchable()) paths.emplace_back();
        const auto children = node.Children();
        for (size_t place = 0; place < children.size(); ++place) {
            for (Path& below : TouchablePictures(*children[place])) {
                below.insert(below.begin(), place);
                paths.push_back(std::move(below));
            }
        }
        return paths;
    }

    // Scrolls a little, and begins to type.
    void BeginSomething(EFUNC_TYPE id) {
        constexpr Vec2 kWay{60, 60};
        ScrollTo(id, std::vector<Vec2>(Views(id).size(), kWay));
        const std::vector<engine::EditBox*> boxes = ShownNodes<engine::EditBox>(*FindWindow(id));
        if (boxes.empty() || boxes.front()->IsEditing()) return;
        boxes.front()->BeginEditing();
        host.Type("7");
    }
    // Without the views inside others, such as rows that slide.
    static std::vector<ScrollView*> Views(EFUNC_TYPE id) {
        std::vector<ScrollView*> views;
        for (ScrollView* view : ShownNodes<ScrollView>(*FindWindow(id))) {
            const Node* outer = view->Parent();
            while (outer && !dynamic_cast<const ScrollView*>(outer)) outer = outer->Parent();
            if (!outer) views.push_back(view);
        }
        return views;
    }
    static std::vector<Vec2> Scrolled(EFUNC_TYPE id) {  // from the top left
        std::vector<Vec2> ways;
        for (const ScrollView* view : Views(id)) {
            ways.push_back({-view->Offset().x, view->Offset().y - view->SmallestOffset().y});
        }
        return ways;
    }
    static void ScrollTo(EFUNC_TYPE id, const std::vector<Vec2>& ways) {
        const std::vector<ScrollView*> views = Views(id);
        for (size_t i = 0; i < std::min(views.size(), ways.size()); ++i) {
            views[i]->ScrollTo({-ways[i].x, views[i]->SmallestOffset().y + ways[i].y});
        }
    }
    static bool IsKept(const std::vector<Vec2>& before, const std::vector<Vec2>& after) {
        const auto isSame = [](Vec2 a, Vec2 b) { return std::abs(a.x - b.x) < 1 && std::abs(a.y - b.y) < 1; };
        return before.size() != after.size() || std::equal(before.begin(), before.end(), after.begin(), isSame);
    }

    // When the answers have come and nothing moves any more.
    Looks AtRest(EFUNC_TYPE id) {
        constexpr int kMostMoments = 20;
        constexpr int kFramesOfAMoment = 16;
        Settle();
        Looks looks = LooksOf(id);
        for (int moment = 0; moment < kMostMoments; ++moment) {
            host.Frames(kFramesOfAMoment);
            Looks next = LooksOf(id);
            if (next == looks) break;
            looks = std::move(next);
        }
        return looks;
    }
    static Looks LooksOf(EFUNC_TYPE id) {
        Looks looks;
        if (const CGameBaseLayer* window = FindWindow(id)) Look(*window, looks);
        return looks;
    }
    static void Look(const Node& node, Looks& looks) {
        if (!node.IsVisible() || dynamic_cast<const engine::Armature*>(&node)) return;
        std::string look;
        const auto* sprite = dynamic_cast<const engine::Sprite*>(&node);
        const auto* view = dynamic_cast<const engine::ImageView*>(&node);
        const engine::Frame frame = sprite ? sprite->GetFrame() : view ? view->GetFrame() : engine::Frame();
        if (frame) {
            const engine::Rect& area = frame.area;
            look += FormatText(" picture at %d,%d of %dx%d", static_cast<int>(area.x), static_cast<int>(area.y),
                               static_cast<int>(area.width), static_cast<int>(area.height));
        }
        const std::vector<SShownText> texts = ShownTexts(node);
        if (!texts.empty() && texts.front().node == &node) look += " \"" + texts.front().text + "\"";
        if (const auto* gauge = dynamic_cast<const engine::Gauge*>(&node)) {
            look += FormatText(" filled to %d", static_cast<int>(gauge->Percent()));
        }
        const auto* widget = dynamic_cast<const engine::Widget*>(&node);
        if (widget && !widget->IsBright()) look += " grey";
        if (widget && !widget->IsEnabled()) look += " disabled";
        if (!look.empty()) looks.push_back(look);
        auto children = node.Children();
        if (dynamic_cast<const ScrollView*>(&node)) {  // rows are drawn in the order in which they came into view
            std::stable_sort(children.begin(), children.end(), [](const auto& a, const auto& b) {
                return std::make_tuple(b->Position().y, a->Position().x) <
                       std::make_tuple(a->Position().y, b->Position().x);
            });
        }
        for (const auto& child : children) Look(*child, looks);
    }

    static std::string Difference(const Looks& open, const Looks& reopened) {
        std::string difference;
        const auto list = [&difference](const char* when, Looks from, const Looks& without) {
            for (const std::string& look : without) {
                const auto same = std::find(from.begin(), from.end(), look);
                if (same != from.end()) from.erase(same);
            }
            for (const std::string& look : from) difference += std::string("\n") + when + look;
        };
        list("only while open:", open, reopened);
        list("only when opened again:", reopened, open);
        return difference.empty() && open != reopened ? "another order" : difference;
    }

    void GetGifts() {
        for (const Gift gift :
             {Gift::kMoney, Gift::kDiamonds, Gift::kFeats, Gift::kVipPoints, Gift::kStamina, Gift::kSkillPoints}) {
            ASSERT_TRUE(servers.Give(kRole, gift, 234));
        }
    }
    void GetItems() {  // one more of everything that the player has
        CBagMgr& bag = GetUser()->GetBags();
        for (int grid = 0; grid < CBag::kGridCount; ++grid) {
            const CItemInstance* item = bag.GetItemWithGrid(grid);
            if (item) bag.AddItem(ItemSystem_Shared()->CreateItem(item->itemId), kItemLogReward);
        }
    }
    void RiseALevel() { Hear(s2c_sync::kLevelUp, static_cast<uint16_t>(GetUser()->GetLevel() + 1)); }
    void RiseManyLevels() { Hear(s2c_sync::kLevelUp, uint16_t{60}); }
    void BeginAgain() { Hear(s2c_sync::kLevelUp, uint16_t{1}); }
    void MeetANewDay() {
        clock.PassDay();
        ::App()->Clocks().SetServerTime(TestClock::Seconds());
        Wait(2);
    }
    void Reconnect() { ASSERT_TRUE(DropConnection() && AwaitReconnect()); }

    // Only the client believes the message, until the next reconnect, so there is always another level to reach.
    template <class Value>
    void Hear(int16_t message, Value value) {
        const auto system = static_cast<int16_t>(SystemSync()->GetIndex());
        ASSERT_TRUE(servers.Send(kRole, Bytes(kGameSystemMessage, system, message, value)) && Settle());
    }
};

const std::vector<OpenWindowsTest::Change> OpenWindowsTest::kLevels = {
    {"many levels", &OpenWindowsTest::RiseManyLevels},
    {"the first level", &OpenWindowsTest::BeginAgain},
};
const std::vector<OpenWindowsTest::Change> OpenWindowsTest::kReconnect = {
    {"a reconnect", &OpenWindowsTest::Reconnect},
};
const std::vector<OpenWindowsTest::Change> OpenWindowsTest::kAllChanges = {
    {"gifts", &OpenWindowsTest::GetGifts},        {"items", &OpenWindowsTest::GetItems},
    {"a level", &OpenWindowsTest::RiseALevel},    {"a new day", &OpenWindowsTest::MeetANewDay},
    {"a reconnect", &OpenWindowsTest::Reconnect},
};

TEST_P(OpenWindowsTest, OfANewcomerShowWhatLevelsBring) {
    ASSERT_TRUE(EnterGame());
    CheckEveryWindow(kLevels);
}

TEST_P(OpenWindowsTest, OfAVeteranFollowHim) {
    ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    for (const FamilyBase& family : FamilyMgrSystem()->GetJoinList()) {
        if (family.name == "Hearth") FamilyMgrSystem()->Send_JoinFamily(family.id);
    }
    ASSERT_TRUE(Await([] { return GetUser()->family.id != 0; }));
    CheckEveryWindow(kAllChanges);
}

TEST_P(OpenWindowsTest, OfAVeteranWithoutAFamilyOutlastAReconnect) {
    ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    CheckEveryWindow(kReconnect);
}

INSTANTIATE_TEST_SUITE_P(Part, OpenWindowsTest, testing::Range(size_t{0}, kParts));

}  // namespace
