// Nobody can have read what has opened under the finger half a second ago. So a hasty second tap at the same place
// never buys anything, unless the first has bought something, too.

#include <algorithm>
#include <set>

#include "client/systems/family_client.h"
#include "client/ui/framework/toast.h"
#include "engine/host/screen.h"
#include "engine/pictures/sprite.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"
#include "tests/client/ui/every_window.h"

namespace {

using engine::Node;
using engine::Vec2;

constexpr size_t kParts = 8;

// Its parameter says which part of the windows it looks at, so that the parts run side by side.
class HastyTapsTest : public OnlineTest, public testing::WithParamInterface<size_t> {
protected:
    using Places = std::vector<Vec2>;

    // Everywhere on the page to which these taps lead, and on those behind it.
    void TapTwiceEverywhere(EFUNC_TYPE id, const Places& way) {
        constexpr size_t kLongestWay = 1;
        if (!Open(id, way) || !m_seen.insert(Look()).second) return;
        const std::string look = Look();
        for (const Vec2 place : TappablePlaces()) {
            if (Look() != look && !Open(id, way)) return;
            SCOPED_TRACE(testing::Message() << "window " << id << ", at " << place.x << ", " << place.y);
            const std::string before = Look();
            const uint32_t bought = TapHastily(place);
            if (Look() == before) continue;
            if (bought == 0) EXPECT_EQ(TapHastily(place), 0);
            if (way.size() == kLongestWay) continue;
            Places further = way;
            further.push_back(place);
            TapTwiceEverywhere(id, further);
        }
    }

    // Returns the number of purchases.
    uint32_t TapHastily(Vec2 place) {
        constexpr uint32_t kHaste = 450;  // and two frames for the tap
        if (!Hud()) return 0;
        const uint32_t before = App()->Link().AwaitedReplies().CountPurchases();
        host.Tap(place);
        PassWithAnswers(kHaste);
        return Hud() ? App()->Link().AwaitedReplies().CountPurchases() - before : 0;
    }

    bool Open(EFUNC_TYPE id, const Places& way) {
        constexpr uint32_t kPatience = 1000;
        if (!GetUser()) {  // a tap has ended the game
            ExitApp();
            if (!EnterAsVeteran()) return false;
        }
        if (!Hud() || !Boxes().empty()) {
            GameStage().EnterStage();
            Frame();
        }
        while (&Front() != Hud()) Front().Remove();
        if (id != kFuncNone && !OpenWithSample(id)) Enter(id);
        PassWithAnswers(kPatience);
        for (const Vec2 place : way) {
            host.Tap(place);
            PassWithAnswers(kPatience);
        }
        // These would take the first tap, and be gone before the second.
        for (CGameTipAutoDisappear* toast : ShownNodes<CGameTipAutoDisappear>()) toast->Remove();
        return Hud() && Boxes().empty();
    }
    bool EnterAsVeteran() { return ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame(); }

    // The servers answer at once, however busy the machine is. The frames aren't drawn.
    void PassWithAnswers(uint32_t milliseconds) {
        constexpr int kMostTries = 10'000;
        for (uint32_t passed = 0; passed < milliseconds; passed += kFrameMs) {
            clock.Pass(kFrameMs);
            BeforeFrame();
            host.GetEngine().Step(kFrameMs / 1000.f);
            for (int tries = 0; App() && !App()->Link().AwaitedReplies().IsEmpty() && tries < kMostTries; ++tries) {
                std::this_thread::sleep_for(std::chrono::microseconds(50));
                servers.Tick();
                const engine::Reprieve reprieve;
                NetDevice()->Tick();
            }
        }
    }

    static Node& Front() {
        const std::vector<CGameBaseLayer*> windows = ShownNodes<CGameBaseLayer>(*Hud());
        return windows.empty() ? static_cast<Node&>(*Hud()) : *windows.back();
    }
    static Places TappablePlaces() {
        constexpr float kFinger = 20;
        Places places;
        for (const Node* node : ShownNodes<Node>(Front())) {
            const auto* widget = dynamic_cast<const engine::Widget*>(node);
            if (widget ? !widget->IsTouchable() : !dynamic_cast<const engine::Sprite*>(node)) continue;
            const Vec2 place = node->ToWorld(node->Middle());
            const auto isNear = [place](Vec2 other) { return (other - place).Length() < kFinger; };
            if (!engine::Rect::Of(engine::ScreenSize()).Contains(place)) continue;
            if (std::none_of(places.begin(), places.end(), isNear)) places.push_back(place);
        }
        return places;
    }
    static std::string Look() {
        std::string look;
        if (!Hud()) return look;
        for (const SShownText& shown : ShownTexts(Front())) look += shown.text + "\n";
        for (const Vec2 place : TappablePlaces())
            look += std::to_string(place.x) + " " + std::to_string(place.y) + "\n";
        return look;
    }

    std::set<std::string> m_seen;
};

TEST_P(HastyTapsTest, BuyNothingThatHasJustAppeared) {
    ASSERT_TRUE(EnterAsVeteran());
    for (const FamilyBase& family : FamilyMgrSystem()->GetJoinList()) {
        if (family.name == "Hearth") FamilyMgrSystem()->Send_JoinFamily(family.id);
    }
    ASSERT_TRUE(Await([] { return GetUser()->family.id != 0; }));
    std::vector<EFUNC_TYPE> ids = CWindowRegistration::Ids();
    ids.push_back(kFuncNone);  // the city's HUD
    for (size_t i = GetParam(); i < ids.size(); i += kParts) TapTwiceEverywhere(ids[i], {});
    EXPECT_GT(m_seen.size(), kParts);
}

INSTANTIATE_TEST_SUITE_P(Part, HastyTapsTest, testing::Range(size_t{0}, kParts));

}  // namespace
