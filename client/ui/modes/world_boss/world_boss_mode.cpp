// Fights against the world boss: a bar with the boss's remaining health, and the damage that the player has done.

#include <algorithm>
#include <cmath>

#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/map_client.h"
#include "client/systems/world_boss_client.h"
#include "common/data/language.h"
#include "engine/host/screen.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/sprite.h"
#include "engine/text/label.h"
#include "engine/widgets/loading_bar.h"

using namespace engine;

namespace {

// Distances from the middle and the top of the screen: at 960 by 640 the bar is centred at 740,
// 598.
constexpr float kBarFromMiddle = 260;
constexpr float kBarDepth = 42;

class CWorldBossBar : public Node {
public:
    CWorldBossBar()
        : m_bar(MakeBar()),
          m_percent(Put<Label>(At(BarPlace()), "", TextStyle(20).Outlined())),
          m_damage(MakeCounter()) {
        // Fills the bar and the texts at once, so that they are right before the first frame
        // update.
        SetWorldBossHpRate();
        EveryFrame(&CWorldBossBar::Update);
    }

private:
    static Vec2 BarPlace() { return {ScreenSize().width / 2 + kBarFromMiddle, ScreenSize().height - kBarDepth}; }

    LoadingBar& MakeBar() {
        Put<Sprite>(At(BarPlace()), "rim_20.png");
        return Put<LoadingBar>(At(BarPlace()), "progress_14.png");
    }
    Label& MakeCounter() {
        auto& ground = Put<NineSlice>(At(50, ScreenSize().height - 20).Anchor(kTopLeft), "shade_15.png", Size{375, 48});
        const auto& icon = ground.Put<Sprite>(At(20, 24).Anchor(kLeft), "font_293.png");
        // The left anchor lets the number grow to the right, clear of the icon: with an icon 40
        // wide it starts at 63.
        return ground.Put<Label>(At(23 + icon.Width(), 24).Anchor(kLeft), "0",
                                 TextStyle(28, {255, 110, 80}).Outlined(kBlack, 2));
    }

    void Update(float /*seconds*/) { SetWorldBossHpRate(); }
    void SetWorldBossHpRate() {
        if (!WorldBossSystem()) return;
        // A rate below zero counts as zero. The bar takes the exact rate, but the text is rounded
        // up: 0.3 shows as 1%, so 0% appears only when no health is left.
        const float rate = std::max(WorldBossSystem()->GetWorldBossHpRate(), 0.0f);
        m_bar.SetPercent(rate);
        m_percent.SetText(FormatText("%d%%", static_cast<int>(std::ceil(rate))));
        m_damage.SetText(FormatText("%'d", WorldBossSystem()->GetFightDamage()));
    }

    // Must stay the first member. Members are initialised in the order of their declaration, so
    // the sheet is held before MakeBar and MakeCounter place their pictures, and it is held as
    // long as the bar exists.
    const SheetHold m_sheet{"res/plist/worldboss_fight.plist"};
    LoadingBar& m_bar;
    Label& m_percent;
    Label& m_damage;
};

// Reports the same lines whether the fight was won or lost. The figure is the counted damage, not
// the running one that the bar displays, and the rank is left out while it is 0.
std::vector<std::string> TellGains(const CMap&, bool) {
    std::vector<std::string> gains = {FormatText(LanStringFind("END_DAMAGE"), WorldBossSystem()->GetCountedDamage())};
    const uint32_t rank = WorldBossSystem()->GetFight().rank;
    if (rank > 0) gains.push_back(FormatText(LanStringFind("END_RANK"), rank));
    return gains;
}

const RegisterBattleMode mode(kMapWorldBoss, [](SBattleMode& boss) {
    boss.hasPause = false;
    // The bar works out its places from the screen's size, so its node sits at the origin.
    boss.addWidgets = [](CMap&, Node& screen) { screen.Put<CWorldBossBar>(At(0, 0).Z(2)); };
    boss.reportEnd = [](CMap&) { WorldBossSystem()->Send_EndFight(); };
    boss.gains = TellGains;
    boss.mayLastToItsEnd = true;
    boss.leave = [](const CMap&, SBattleMode::ELeave how) {
        MapSystem()->Leave();
        // The tower enters its window directly, but here a request is sent, and the window follows
        // with the answer.
        if (how == SBattleMode::kLeaveToWindow) WorldBossSystem()->Send_OpenWorldBoss();
    };
});

}  // namespace
