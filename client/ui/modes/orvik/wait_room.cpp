// Where the player's team gathers for the arena. The servers own the room; the window shows it and asks.

#include <array>

#include "client/core/game_client.h"
#include "client/core/reactions.h"
#include "client/systems/family_client.h"
#include "client/systems/orvik_client.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hero/equip/hero_figure.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/rims.h"
#include "client/ui/kit/text_tools.h"
#include "common/data/npc_table.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

constexpr uint32_t kSearchSeconds = 60;

// A seat: the hero of its member, and the player's buttons for it.
class OrvikWaitRoleUI : public Node, private CWidgets {
public:
    bool init() override;
    void SetRole(const OrvikWaitRoom& room, int seat);

private:
    void SetButton(const char* captionKey, std::function<void()> action);
    void ShowFigure(const OrvikWaitRoloInfo& member);

    uint32_t m_npcId = 0;  // whose figure stands here
    Ref<Node> m_figure;
    Ref<Node> m_stars;
};

// Shows the room kept in the user's data. OpenUI lays out the seats for the room's size, SetRoom
// redraws the main button and the seats, and SetSeat redraws a single one. Taps send requests, and
// the display changes when the servers' events arrive.
class CGameOrvikWaitUI : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override;
    void CloseUI() override;
    void SetRoom();
    void SetSeat(int seat);

private:
    void SetUpdate(bool isSearching);

    // Created once in init for the largest room; a smaller room hides the rest.
    std::array<OrvikWaitRoleUI*, OrvikWaitRoom::kMostSeats> m_seats{};
};

const RegisterWindow<CGameOrvikWaitUI> window(kFuncOrvikWait);

// Null while the window is closed, so callers check it first.
CGameOrvikWaitUI* Opened() {
    return FindWindow<CGameOrvikWaitUI>(kFuncOrvikWait);
}

void Close() {
    if (Opened()) Opened()->CloseUI();
}

const RegisterReactions reactions("orvik_wait_room", [](CReactions& on) {
    on.Event(CEV_ORVIK_ROOM, [] {
        if (!Windows()) return;
        // The hall is hidden, not closed, while the room is shown. CloseUI enters it again.
        if (CGameBaseLayer* hall = FindWindow(kFuncOrvik)) hall->SetVisible(false);
        if (CGameBaseLayer* room = OpenWindow(kFuncOrvikWait)) room->OpenUI();
    });
    on.Event(CEV_ORVIK_ROOM_CLOSED, Close);
    on.Event(CEV_ORVIK_HERO, [] {
        if (Opened()) Opened()->OpenUI();
    });
    on.Event(EVENT_USER_RECONNECT, Close);  // the servers have removed the player when the connection was lost
    // The room that comes with the event isn't needed, because SetSeat reads the user's current
    // one.
    on.Event(EV_OrvikWaitChangeMember, [](OrvikWaitRoom*, int32_t seat) {
        if (Opened()) Opened()->SetSeat(seat);
    });
    on.Event(EV_OrvikWaitChangeOwner, [] {
        if (Opened()) Opened()->SetRoom();
    });
});

// Needs a user who is in a room. The window's init refuses to open without one.
const OrvikWaitRoom& Room() {
    return *GetUser()->orvik.waitRoom;
}

bool IsOwner() {
    return Room().IsOwner(GetUser()->GetDbId());
}

// What the button's caption says.
void TouchMainButton() {
    // For a member the button switches between ready and not ready; the rest of the function is
    // for the owner.
    if (!IsOwner()) return OrvikSystem()->Send_ChangeState();
    // The same button starts and stops: while a search runs, this is false and the message calls
    // it off. The sound belongs to the start alone.
    const bool starts = !Room().isStarting;
    if (starts) App()->Sound().PlayEffectMusic(kSoundOrvikStart);
    OrvikSystem()->Send_StartFight(starts);
}

// A seat.

bool OrvikWaitRoleUI::init() {
    const Ref<Widget> layout = LoadGameLayout("res/Orvik_wait_role.ExportJson");
    if (!layout) return false;
    SetRoot(Add(layout));
    SetSize(layout->GetSize());
    return HasAllWidgets();
}

void OrvikWaitRoleUI::SetRole(const OrvikWaitRoom& room, int seat) {
    constexpr float kNameWidth = 150;
    const OrvikWaitRoloInfo& member = room.seats[seat];
    const bool isTaken = !member.IsEmpty();
    const bool isOwner = seat == room.ownerSeat;
    SetText("Label_Text_Name", member.name);
    FitWidth(Get("Label_Text_Name"), kNameWidth);
    SetText("Label_Input_Gs", numToThreeString(member.combat));
    Show("Image_10_0", isTaken);
    Show("Image_Owner", isTaken && isOwner);
    // The owner has no ready mark. A member who is not ready has none either, and a state other
    // than these two shows the second picture.
    Show("Image_6", isTaken && !isOwner && member.state != kSeatNotReady);
    Get<ImageView>("Image_6").SetFrame(member.state == kSeatReady ? "decorate_108.png" : "decorate_107.png");
    ShowFigure(member);

    // The player's own seat comes first, so the owner gets the choice of heroes there and not the
    // button to remove a member. Other members get no button on seats that aren't theirs.
    if (member.userId == GetUser()->GetDbId()) {
        SetButton("UI_ORVIK_WAIT_ROLE_SELF", [] { OpenAndRefresh(kFuncOrvikHeroes, kFuncNone); });
    } else if (!IsOwner()) {
        SetButton(nullptr, {});
    } else if (isTaken) {
        // The id is copied, because the seat may have changed hands by the time the question is
        // answered.
        SetButton("UI_ORVIK_WAIT_ROLE_KICK", [id = member.userId] {
            Confirm(Opened(), LanStringFind("ORVIKE_KICK_PLAYER"), [id] { OrvikSystem()->Send_KickPlayer(id); });
        });
    } else {
        SetButton("UI_ORVIK_WAIT_ROLE_INVITE", [] {
            OpenAndRefresh(kFuncOrvikInvite, kFuncNone);
            FamilyMgrSystem()->Send_OpenFamily();  // who is in it by now
        });
    }
}

void OrvikWaitRoleUI::SetButton(const char* captionKey, std::function<void()> action) {
    Show("Image_20", captionKey != nullptr);
    // The hidden button keeps its old caption and action; both are replaced before it is shown
    // again.
    if (!captionKey) return;
    SetText("Label_21", LanStringFind(captionKey));
    OnTap("Image_20", std::move(action));
    // While a search runs, the seats' buttons are locked: no change of hero, no removal and no
    // invitation.
    Allow("Image_20", !Room().isStarting);
}

void OrvikWaitRoleUI::ShowFigure(const OrvikWaitRoloInfo& member) {
    constexpr float kFigureScale = 0.8f;
    constexpr float kStarsHeight = 92;
    constexpr float kStarGap = -6;
    // An empty seat and a hero that the tables don't know are treated alike: no stars, no rim, no
    // figure.
    const SNpc* npc = member.IsEmpty() ? nullptr : ResFindNpc(static_cast<int>(member.npcId));
    // The stars are rebuilt on each call, since their number can change while the hero stays the
    // same.
    if (m_stars) m_stars->Remove();
    m_stars = npc ? CreateStartNode(member.starLevel, kStarGap) : nullptr;
    Add(m_stars, At(Width() / 2, kStarsHeight).Z(2));
    Show("Image_12", npc != nullptr);
    if (npc) Get<ImageView>("Image_12").SetFrame(GetHeadRim(member.colorLevel, member.camp));

    const uint32_t npcId = npc ? member.npcId : 0;
    // The new id is stored and the old one compared in one step, so an unchanged hero keeps its
    // figure and isn't loaded again. From 7 to 7 nothing happens; from 7 to 0 the figure is
    // removed and none follows.
    if (std::exchange(m_npcId, npcId) == npcId) return;
    if (m_figure) m_figure->Remove();
    m_figure = npc ? CGameRoleNpc::Create(npc->avatar) : nullptr;
    if (!m_figure) return;
    // Multiplied with the figure's own scale, so heroes keep their relative sizes: one made at 1.5
    // stands at 1.2.
    m_figure->SetScale({m_figure->Scale().x * kFigureScale, m_figure->Scale().y * kFigureScale});
    Get("figure").Add(m_figure, At(0, 0));
}

// The room.

bool CGameOrvikWaitUI::init() {
    LoadPlist({"res/plist/orvik.plist"});
    if (!GetUser() || !GetUser()->orvik.waitRoom || !OrvikSystem()) return false;
    if (!LoadLayout("res/Orvik_wait.ExportJson")) return false;
    SetReturn("button_18.png");
    ReturnBreathingLight();
    OnTap("Button_10", TouchMainButton);
    for (OrvikWaitRoleUI*& seat : m_seats) {
        seat = Get("Image_1").Add(create<OrvikWaitRoleUI>());
        if (!seat) return false;
    }
    return HasAllWidgets();
}

void CGameOrvikWaitUI::OpenUI() {
    constexpr float kGap = 10;
    constexpr const char* kTitles[kOrvikRoomKinds] = {"UI_ORVIK_ONE", "UI_ORVIK_THREE", "UI_ORVIK_FIVE"};
    if (!GetUser() || !GetUser()->orvik.waitRoom) return;
    const int count = Room().seatCount;
    SetText("title", LanStringFind(kTitles[Room().RoomKind()]));
    const float step = m_seats[0]->Width() + kGap;
    // Centres the row. The last seat has no gap after it, so one gap is given back: with a width
    // of 1000, seats of 150 and three of them, the step is 160 and the row 470 wide, and it starts
    // at 265.
    const float first = (Get("Image_1").Width() - step * static_cast<float>(count) + kGap) / 2;
    for (int i = 0; i < OrvikWaitRoom::kMostSeats; ++i) {
        // A room opened after a larger one must lose the surplus seats.
        m_seats[i]->SetVisible(i < count);
        m_seats[i]->SetPosition({first + step * static_cast<float>(i), 0});
    }
    SetRoom();
}

void CGameOrvikWaitUI::SetRoom() {
    const OrvikWaitRoom& room = Room();
    const bool isReady = room.GetState(*GetUser()) == kSeatReady;
    const bool isOwner = IsOwner();
    const char* ownersCaption = room.isStarting ? "UI_ORVIK_STOP" : "UI_ORVIK_START";
    const char* membersCaption = isReady ? "UI_ORVIK_NOT_READY" : "UI_ORVIK_READY";
    const std::string caption = LanStringFind(isOwner ? ownersCaption : membersCaption);
    // This has to compare with the old caption, so it stands before the new one is set.
    if (Get<Text>("Image_19").GetText() != caption) PauseTaps(Get("Button_10"));  // a second tap would undo the first
    SetText("Image_19", caption);
    // The owner can still press it during a search, to stop it; a member can't change state then.
    Allow("Button_10", isOwner || !room.isStarting);
    SetUpdate(room.isStarting);
    for (int i = 0; i < room.seatCount; ++i) m_seats[i]->SetRole(room, i);
}

void CGameOrvikWaitUI::SetSeat(int seat) {
    if (seat < Room().seatCount) m_seats[seat]->SetRole(Room(), seat);
    // The main button's caption depends on the player's own state, so a change of the own seat
    // redraws the whole room.
    if (Room().seats[seat].userId == GetUser()->GetDbId()) SetRoom();
}

// The servers find rivals much sooner. Should they not, the owner's search ends by itself.
void CGameOrvikWaitUI::SetUpdate(bool isSearching) {
    Show("Label_8", isSearching);
    Show("Label_9", isSearching);
    // A countdown left running would send the stop message at its end, though the search is
    // already over.
    if (!isSearching) return StopCountdown(Get("Label_9"));
    Countdown(
        Get("Label_9"), GetServerTime() + kSearchSeconds,
        [this](uint32_t seconds) {
            constexpr uint32_t kMinute = 60;
            // 60 seconds read 01:00, and 5 read 00:05.
            SetText("Label_9", FormatText("%02d:%02d", seconds / kMinute, seconds % kMinute));
        },
        [] { OrvikSystem()->Send_StartFight(false); });
}

// Back to the hall. An open choice for the room closes too, because the player may have been removed.
void CGameOrvikWaitUI::CloseUI() {
    // Sent however the window is closed, whether by the player or by one of the events above.
    OrvikSystem()->Send_LeaveWait();
    for (const EFUNC_TYPE id : {kFuncOrvikHeroes, kFuncOrvikInvite}) {
        if (CGameBaseLayer* dialog = FindWindow(id)) dialog->CloseUI();
    }
    CGameBaseLayer::CloseUI();
    Enter(kFuncOrvik);
}

}  // namespace
