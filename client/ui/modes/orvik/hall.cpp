// The arena's hall: the player's rank, and the three sizes of fight. It closes again if the servers refuse the player.

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/systems/orvik_client.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/adaptive_desc.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/modes/orvik/errors.h"
#include "common/data/resources.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "qo_lib/ini.h"

using namespace engine;

namespace {

// Ties each button of the layout to the size of fight that it asks for; init connects them in one
// loop.
constexpr struct {
    const char* button;
    EOrvikRoomKind kind;
} kRooms[] = {{"Button_1v1", kOrvikOne}, {"Button_3v3", kOrvikThree}, {"Button_5v5", kOrvikFive}};

// How one fights with a joystick and buttons.
class CGameOrvikGuide : public CGameBaseLayer {
public:
    CGameOrvikGuide() : CGameBaseLayer(255) {}

    bool init() override {
        constexpr int kClose = 3;
        LoadPlist({"res/plist/orvik.plist"});
        if (!LoadLayout("res/orvik_guid.ExportJson")) return false;
        SetReturn(&Get(kClose));
        return HasAllWidgets();
    }
};

// Opening takes two steps: OpenUI asks to enter, and OnOpenUI runs when CEV_ORVIK_HALL arrives.
// Between them, m_isAsking tells a refusal to enter from any other error.
class CGameOrvikUI : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override;
    void CloseUI() override;
    void OnOpenUI();
    void Refresh();
    bool IsAsking() const { return m_isAsking; }

private:
    static void EnterRoom(EOrvikRoomKind kind);

    bool m_isAsking = false;  // to enter, and not answered yet
};

const RegisterWindow<CGameOrvikUI> window(kFuncOrvik, kBelowBars);

CGameOrvikUI* Opened() {
    return FindWindow<CGameOrvikUI>(kFuncOrvik);
}

const RegisterReactions reactions("orvik_hall", [](CReactions& on) {
    on.Event(CEV_ORVIK_HALL, [] {
        // The window is made if the event comes while none is open. While the waiting room is
        // open, the hall is not shown again, so it does not cover the room.
        CGameOrvikUI* hall = Opened() ? Opened() : OpenWindow<CGameOrvikUI>(kFuncOrvik);
        if (hall && !FindWindow(kFuncOrvikWait)) hall->OnOpenUI();
    });
    on.Event(CEV_ORVIK_INFO, [] {
        if (Opened()) Opened()->Refresh();
    });
    on.Event(CEV_ORVIK_ERROR, [] {
        // An error closes the hall only if the entry is still unanswered. Later ones, such as a
        // refused fight, leave it open. The text is shown by the reaction in the arena's error
        // code.
        if (Opened() && Opened()->IsAsking() && !FindWindow(kFuncOrvikWait)) Opened()->CloseUI();
    });
    on.Event(CEV_USER_UPDATED, [] {
        // New user data leads to a fresh check and a new request to enter, unless the player is in
        // the waiting room.
        if (Opened() && !FindWindow(kFuncOrvikWait)) Opened()->OpenUI();
    });
});

bool CGameOrvikUI::init() {
    LoadPlist({"res/plist/orvik.plist"});
    // Both are tested first because Refresh reads the user without a test, and the buttons use the
    // system.
    if (!GetUser() || !OrvikSystem() || !LoadLayout("res/Orvik.ExportJson")) return false;
    SetReturn("button_18.png");
    ReturnBreathingLight();
    for (const auto& room : kRooms) {
        OnTap({"Image_back", room.button}, [kind = room.kind] { EnterRoom(kind); });
    }
    OnTap({"Image_back1", "Image_8"}, [] { OrvikSystem()->Send_GetTop(); });
    OnTap({"Image_back1", "Image_8_0"}, [this] {
        ShowDescription(this, "UI_ORVIK_BUTTON_DESCINFO", static_cast<int>(GetSpecialSetting("orvik", "day_number")));
    });
    OnTap({"Image_back1", "Button_9"}, [] { Windows()->Add(create<CGameOrvikGuide>(), kQuestionZ); });
    // Fills in the score and rank that are already known; they are set again when the answer or
    // new data arrives.
    Refresh();
    return HasAllWidgets();
}

void CGameOrvikUI::OpenUI() {
    if (!GetUser()) return;
    // The rules are checked here first, so a player who fails them sees the reason and no request
    // goes out.
    if (const OrvikError error = CGsOrvikMgr::CheckEnterHall(*GetUser())) {
        ShowOrvikError(error);
        return CloseUI();
    }
    SetVisible(true);  // a room may have hidden it, and the answer may never come
    // This is set before the request goes out, so that a refusal finds it set, however soon it
    // comes.
    m_isAsking = true;
    OrvikSystem()->Send_EnterHall();
}

void CGameOrvikUI::CloseUI() {
    // Closing the window also leaves the hall in the arena's system, even when an entry was
    // refused.
    OrvikSystem()->LeaveHall();
    CGameBaseLayer::CloseUI();
}

void CGameOrvikUI::OnOpenUI() {
    // From here on, an error no longer closes the hall.
    m_isAsking = false;
    SetVisible(true);
    Refresh();
}

void CGameOrvikUI::Refresh() {
    const CGameUser::Orvik& orvik = GetUser()->orvik;
    SetText("Label_Input_Scores", numToThreeString(orvik.score));
    // A score of 0 has no rank to show, so a fixed text takes its place. With a score of 1500 and
    // rank 7, the label reads 7.
    SetText("Label_Input_Top", orvik.score == 0 ? LanStringFind("top_lv_label_99") : std::to_string(orvik.rank));
}

void CGameOrvikUI::EnterRoom(EOrvikRoomKind kind) {
    // An error found here takes the usual path, so kOrvikNoFightsLeft leads to the offer of
    // another fight. The request is sent only when the check passes.
    if (const OrvikError error = OrvikSystem()->CheckEnterWait(*GetUser())) return ShowOrvikError(error);
    OrvikSystem()->Send_EnterWait(kind);
}

}  // namespace
