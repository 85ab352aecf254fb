/*
 * Places the icons of a table at the screen's corners and opens the matching window on a tap. Each
 * icon is tagged with its function id and its glow with kGlowTag, and the other methods find them
 * by these tags. The glow either lasts, goes out at the first tap, or follows the entrance's mark,
 * which ShowMark also shows as a red dot. Member cards and channel buttons are added under their
 * own conditions; they aren't in the table and carry no tag.
 */
#include "client/ui/hud/hud_icons.h"

#include "client/core/plugins.h"
#include "client/systems/activity_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/press.h"
#include "client/ui/framework/widgets.h"
#include "common/data/npc_table.h"
#include "common/data/resources.h"
#include "common/data/task_table.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/sprite.h"
#include "engine/services/system_log.h"
#include "engine/text/label.h"

using namespace engine;

namespace {

enum EGlow { kLasting, kUntilTapped, kWhenDue };

struct SIcon {
    EFUNC_TYPE opens;
    const char* frame;
    Vec2 corner;  // of the screen
    Vec2 offset;  // from there to the icon's top left
    uint32_t teXiao;
    EGlow glow;
};

constexpr SIcon kIcons[] = {
    {kFuncSignIn, "button_42.png", kTopLeft, {5, -95}, 3, kWhenDue},
    {kFuncSevenDays, "button_qiri.png", kTopLeft, {110, -95}, 4, kWhenDue},
    {kFuncChangeChip, "button_73.png", kTopRight, {-480, -70}, 0, kLasting},
    {kFuncRecharge, "button_43.png", kTopRight, {-380, -70}, 2, kUntilTapped},
    {kFuncRechargeLottery, "tiantianchou.png", kTopRight, {-280, -70}, 3, kUntilTapped},
    {kFuncActivities, "decorate_242.png", kTopRight, {-180, -70}, 1, kUntilTapped},
    {kFuncGrowthFund, "growth_9.png", kBottomRight, {-170, 125}, 5, kLasting},
};

constexpr int kGlowTag = 1;
constexpr SPress kGrows{1.1f};
constexpr int kPlainCodeVersion = 1;  // sells no member cards
constexpr const char* kChannelWithButtons = "000266";

// By its top left, but anchored in its middle, about which it grows under the finger.
Sprite& PutIcon(Node& parent, const char* frame, Vec2 topLeft) {
    Sprite& icon = parent.Put<Sprite>(At(topLeft), frame);
    // Half the size to the right and down: an icon of 80 by 60 with its top left at (10, 200) gets
    // its middle at (50, 170).
    icon.SetPosition(topLeft + Vec2{icon.Width() / 2, -icon.Height() / 2});
    return icon;
}

}  // namespace

CHudIcons::CHudIcons() {
    for (const SIcon& row : kIcons) {
        // The offset counts from the corner upwards and to the right, so icons at the top have a
        // negative y: on a screen 640 high, -95 puts the top edge at 545.
        Sprite& icon = PutIcon(*this, row.frame, GetSize().At(row.corner) + row.offset);
        icon.SetTag(row.opens);
        if (Node* glow = AddTeXiao(icon, row.teXiao)) glow->SetTag(kGlowTag);
        // A glow that depends on a mark stays dark until ShowMark finds something due.
        SetGlow(row.opens, row.glow != kWhenDue);
        // The row can be held by reference because kIcons is static and outlives the icons.
        const auto tapped = [this, &row] {
            if (row.glow == kUntilTapped) SetGlow(row.opens, false);
            Enter(row.opens);
        };
        MakeButton(icon, tapped, kGrows);
    }
    // Stays hidden until ShowOpened finds the gate open.
    Get(kFuncChangeChip).SetVisible(false);
    if (GetCodeVersion() != kPlainCodeVersion) PutMemberCards();
    if (PluginsMgr()->GetChannelId() == kChannelWithButtons) PutChannelButtons();
}

void CHudIcons::SetGlow(EFUNC_TYPE id, bool on) {
    // An icon for which no effect was made has no such child, and nothing happens.
    if (Node* glow = Get(id).Child(kGlowTag)) glow->SetVisible(on);
}

void CHudIcons::ShowOpened() {
    // Shows the icon but never hides it again, so it can be called at any time after the gate has
    // opened.
    if (IsGateOpen(kFuncChangeChip)) Get(kFuncChangeChip).SetVisible(true);
}

void CHudIcons::ShowMarks() {
    for (const SIcon& row : kIcons) ShowMark(row.opens);
}

void CHudIcons::ShowMark(EFUNC_TYPE id) {
    for (const SIcon& row : kIcons) {
        // An entrance that has no condition for a mark keeps its glow as it is and gets no dot.
        if (row.opens != id || !EntranceOf(id).isMarked) continue;
        const bool due = IsMarked(id);
        SetRedDot(Get(id), due, 5);
        if (row.glow == kWhenDue) SetGlow(id, due);
    }
}

void CHudIcons::PutMemberCards() {
    constexpr Size kNamePlate{102, 26};
    constexpr struct {
        int card;    // the script's number
        int taskId;  // the daily task that pays it out, and names it
        float fromRight;
        const char* overlay;
    } kCards[] = {{3, 1497, 150, "decorate_297.png"}, {4, 1498, 255, "decorate_297_s.png"}};

    for (const auto& row : kCards) {
        Sprite& card = PutIcon(*this, "decorate_296.png", {Width() - row.fromRight, Height() - 200});
        // Without the activity system the lookup is made with 0. If no hero is found, the card
        // shows a general portrait.
        const SNpc* hero = ResFindNpc(CGsActivityCltSystem() ? CGsActivityCltSystem()->GetMemberHeroID(row.card) : 0);
        card.Put<Sprite>(At(card.Middle() + Vec2{0, 8}).Scale(0.5f), hero ? hero->head : "head1000.png");
        card.Put<Sprite>(At(card.Middle()), row.overlay);
        const STaskInfo* task = ResFindTask(row.taskId);
        // The middle of the name plate, 6 below the card's lower edge, so that the plate overlaps
        // the card a little.
        const Vec2 below{card.Width() / 2, -6};
        card.Put<NineSlice>(At(below), "task_back.png", kNamePlate);
        auto& name = card.Put<Label>(At(below), task ? task->name : "", TextStyle(16).Outlined());
        // Leaves 5 free at each end of the plate, so 92 for the name.
        FitWidth(name, kNamePlate.width - 10);
        const auto tapped = [] { Enter(kFuncRecharge, kFuncTasks); };
        MakeButton(card, tapped, kGrows);
        MakeButton(name, tapped, kGrows);  // it lies below the card, where a tap would reach the city
    }
}

// Side by side, below the chat button.
void CHudIcons::PutChannelButtons() {
    constexpr struct {
        const char* frame;
        float fromRight;
        const char* logLine;
        void (CPluginsMgr::*action)();
    } kButtons[] = {
        {"openfunc9999.png", 40, "more game", &CPluginsMgr::ViewMoreGames},
        {"openfunc8888.png", 90, "share", &CPluginsMgr::GameShare},
    };

    for (const auto& row : kButtons) {
        // Copied, unlike the rows of kIcons: this table is local and gone by the time of a tap.
        const auto tapped = [row] {
            SystemLog("%s", row.logLine);
            (PluginsMgr()->*row.action)();
        };
        MakeButton(PutIcon(*this, row.frame, {Width() - row.fromRight, 40}), tapped, kGrows);
    }
}
