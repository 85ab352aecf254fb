// The settings: sounds, the phone's reminders, and the language.

#include "client/core/font_change.h"
#include "client/core/fonts.h"
#include "client/core/game_client.h"
#include "client/core/plugins.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/windows.h"
#include "common/data/notification_table.h"
#include "common/model/user/user.h"
#include "common/world/events.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"
#include "qo_lib/ini.h"

using namespace engine;

namespace {

enum WidgetTag {
    kClose = 100,
    kMusic = 13,
    kEffects = 24,
    kFont = 9,
    kFontCaption = 11,
    kFontTitle = 10,
    kRealName = 22,
    kReminders = 12,
};
enum RowTag { kText = 17, kSwitch = 18, kTick = 19 };

constexpr uint16_t kEnglish = 1;
constexpr uint16_t kChinese = 2;
constexpr float kTextWidth = 172;

class CGameSysSet : public CGameBaseLayer {
public:
    CGameSysSet() : CGameBaseLayer(150) {}
    bool init() override;

private:
    // Both switches are drawn from what Sound() reports, not from a copy kept here, so these two
    // methods serve the first filling and the redraw after a tap alike.
    void ReloadButtonVoid() { ShowSwitch(kMusic, App()->Sound().IsPlayBackMusic()); }
    void ReloadButtonEffect() { ShowSwitch(kEffects, App()->Sound().IsPlayEffectMusic()); }
    void ShowSwitch(int tag, bool on);
    void ShowLanguage();
    void ShowAccountButtons();
    void ListReminders();
};

const RegisterWindow<CGameSysSet> window(kFuncSettings);

// init compares the result with 0: that value shows the account buttons, and another value allows
// the choice of language if sureFont() agrees.
int GetFontType() {
    return App()->Config().game["font"]["type"];
}

// Fills one cell of the list and makes it a toggle. The handler keeps a reference to the tick, a
// widget of the same cell, but copies the tag, so it does not depend on the table row.
void ShowReminder(CWidgets& cell, const SMessageSendInfo& reminder) {
    cell.SetText(kText, reminder.show);
    FitWidth(cell.Get(kText), kTextWidth);
    Widget& tick = cell.Get(kTick);
    tick.SetVisible(App()->Notifications().GetMessageSend(reminder.tag));
    const auto toggle = [&tick, tag = reminder.tag] {
        CNotifications& notifications = App()->Notifications();
        notifications.SetMessageSend(tag, !notifications.GetMessageSend(tag));
        // The setting is read back after the change, so the tick follows what was stored and not
        // what was asked for.
        tick.SetVisible(notifications.GetMessageSend(tag));
    };
    for (const int part : {kSwitch, kText}) cell.OnTap(part, toggle);
}

bool CGameSysSet::init() {
    LoadPlist({"res/plist/settings.plist"});
    if (!GetUser() || !LoadLayout("res/sysset_info.ExportJson")) return false;
    SetReturn(&Get(kClose));
    ReloadButtonVoid();
    OnTap(kMusic, [this] {
        App()->Sound().SetIsPlayBackMusic(!App()->Sound().IsPlayBackMusic());
        ReloadButtonVoid();
    });
    ReloadButtonEffect();
    OnTap(kEffects, [this] {
        App()->Sound().SetIsPlayEffectMusic(!App()->Sound().IsPlayEffectMusic());
        ReloadButtonEffect();
    });
    // The player may choose the font, which is also the language.
    if (GetFontType() != 0 && sureFont()) {
        ShowLanguage();
    } else {
        ShowAccountButtons();
    }
    Show(kRealName, GetFontType() == 0);
    ListReminders();
    return HasAllWidgets();
}

void CGameSysSet::ShowSwitch(int tag, bool on) {
    Get<ImageView>(tag).SetFrame(on ? "soundon.png" : "soundoff.png");
}

// Another language takes a restart of the client, which logs in again by itself.
void CGameSysSet::ShowLanguage() {
    std::string names;  // each in its own language, for somebody who cannot read the present one
    for (const uint16_t id : {kEnglish, kChinese}) {
        const SFontInfo* font = GetFontInfo(id);
        // The separator goes before a name only if one is already there. Two fonts give "A / B";
        // if one is not found, the other stands alone without a slash.
        if (font) names += (names.empty() ? "" : " / ") + font->name;
    }
    SetText({kFont, kFontCaption}, names);
    // The 24 keeps the text off the button's edges: a button 200 wide leaves 176 for the names.
    FitWidth(Get({kFont, kFontCaption}), Get(kFont).Width() - 24);
    // The present font is looked up at the tap. English leads to Chinese, and anything else leads
    // to English.
    OnTap(kFont, [] { Broadcast(EVENT_CHANGE_FONT, GetFontID() == kEnglish ? kChinese : kEnglish); });
}

void CGameSysSet::ShowAccountButtons() {
    SetText(kFontTitle, "");
    SetText({kFont, kFontCaption}, LanStringFind("UI_CHENGMI"));
    OnTap(kFont, [] { PluginsMgr()->AntiAddictionQuery(); });
    OnTap(kRealName, [] { PluginsMgr()->RealNameRegister(); });
}

void CGameSysSet::ListReminders() {
    const Ref<Widget> sample = LoadGameLayout("res/sysset_tuisong.ExportJson");
    // Without the sample there are no reminders, but the rest of the window still works.
    if (!sample) return;
    // The index is used unchecked, so the count given to Refill has to come from this same table.
    const auto fill = [](CWidgets& cell, int index) { ShowReminder(cell, *ResGetAllMessageSend()[index]); };
    Widget& room = Get(kReminders);
    room.Put<CGridList>(At(0, 0).Anchor(kBottomLeft), room.GetSize(), sample, fill)
        .Refill(ResGetAllMessageSend().size());
}

}  // namespace
