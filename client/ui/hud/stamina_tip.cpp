/*
 * Lays out five lines of name and value, and keeps the values current from the player's stamina.
 * SetValue writes a value and fits its line to the room; update works out the times once a second
 * or when points or purchases change, so the frames between cost little more than a comparison.
 */
#include "client/ui/hud/stamina_tip.h"

#include "client/systems/sync/sync_system.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/widgets.h"
#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/host/screen.h"
#include "engine/pictures/nine_slice.h"
#include "qo_lib/time.h"

using namespace engine;

namespace {

// In the order of ELine, since one index picks both the name and the value's label.
constexpr const char* kNames[] = {"UI_TL_TIME", "UI_TL_COUNT", "UI_TL_NEXT_RESTORE", "UI_TL_TOTAL_RESTORE",
                                  "UI_TL_INTERVAL"};
constexpr Vec2 kFirstLine{50, 172};
constexpr float kLineStep = 35;
constexpr float kLineRoom = 270;
constexpr Color kNameColor{211, 189, 124};
constexpr Color kValueColor{255, 212, 166};
constexpr const char* kClock = "  %02d:%02d:%02d";

}  // namespace

CGameTLInfoLayer::CGameTLInfoLayer() : Node({342, 200}) {
    for (const char* frame : {"ui_01.png", "rim_09.png"}) Put<NineSlice>(At(Middle()), frame, GetSize());
    const TextStyle style = TextStyle(22).Outlined();
    for (int i = 0; i < kLineCount; ++i) {
        Node& line = Put<Node>(At(kFirstLine.x, kFirstLine.y - kLineStep * i));
        auto& name = line.Put<Label>(At(0, 0).Anchor(kLeft), LanStringFind(kNames[i]), style);
        name.SetColor(kNameColor);
        m_values[i] = &line.Put<Label>(At(name.Width(), 0).Anchor(kLeft), "", style);
        m_values[i]->SetColor(kValueColor);
    }
    // Set once, as update leaves this line alone. The seconds become minutes: 300 gives 5.
    SetValue(kInterval, FormatText(LanStringFind("RESTORE_INTERVAL"), _GetBpAddTime() / 60));
    CGameTLInfoLayer::update(0);
    StartUpdates();
}

void CGameTLInfoLayer::SetValue(ELine line, std::string text) {
    Label& value = *m_values[line];
    value.SetText(std::move(text));
    // The line has to span name and value before it is fitted, because the fit is made on the
    // whole line and not on the value alone.
    value.Parent()->SetSize({value.Box().Right(), 0});
    FitWidth(*value.Parent(), kLineRoom);
}

void CGameTLInfoLayer::update(float) {
    CGameUser* user = GetUser();
    if (!user) return;
    const uint32_t now = GetServerTime();
    const auto& stamina = user->stamina;
    const decltype(m_shownFor) state{now, static_cast<uint32_t>(stamina.points), stamina.purchases};
    if (state == m_shownFor) return;
    m_shownFor = state;

    const qo_lib::QoTime day(static_cast<time_t>(now));
    SetValue(kTime, FormatText(kClock, day.hour, day.minute, day.second));
    const int allowed = user->GetVipInfo() ? static_cast<int>(user->GetVipInfo()->buyBp.size()) : 0;
    SetValue(kPurchases, FormatText("  %d/%d", std::max(allowed - stamina.purchases, 0), allowed));

    const int missing = user->GetFullBp() - stamina.points;
    const int64_t interval = _GetBpAddTime();
    // With an interval of 300, a last point at 1000 and the clock at 1120, 180 seconds are left.
    int64_t next = interval + stamina.lastAddTime - now;
    if (missing > 0 && next > interval) {  // our clock is behind the server's
        if (SystemSync()) SystemSync()->OnGetServerTime();
        // With the clock at 990 the sum would be 310, more than a whole interval; the remainder
        // shows 10 instead.
        next %= interval;
    }
    const auto timeLeft = [missing](int64_t seconds) {
        return missing > 0 ? FormatDuration(kClock, seconds) : std::string(LanStringFind("FULL_BP"));
    };
    SetValue(kNextPoint, timeLeft(next));
    // The point on its way is covered by next, so only the others take a full interval: 3 missing
    // and 180 left make 180 + 2 * 300 = 780.
    SetValue(kAllPoints, timeLeft(next + (missing - 1) * interval));
}

Ref<Node> CreateStaminaTip() {
    if (!GetUser()) return nullptr;
    const Ref<Node> tip = create<CGameTLInfoLayer>();
    tip->Place(At(ScreenMiddle().x, ScreenSize().height - 60).Anchor(kTop));
    return tip;
}
