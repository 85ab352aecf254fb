// The chat: four channels, one shown at a time, and a box to speak on it.

#include <vector>

#include "client/core/chat/chat_client.h"
#include "client/core/game_client.h"
#include "client/core/reactions.h"
#include "client/systems/block_list_client.h"
#include "client/systems/family_client.h"
#include "client/ui/chat/chat_row.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/tabs.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/ui_layer.h"
#include "client/ui/kit/player_card.h"
#include "client/ui/kit/scroll_view.h"
#include "client/ui/kit/ui_text.h"
#include "client/ui/kit/user_head.h"
#include "common/model/user/user.h"
#include "common/systems/camp_war/camp_war_system.h"
#include "common/world/game_host.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kWorldTab = 12, kFamilyTab = 13, kPrivateTab = 15, kCountryTab = 20,
    kInput = 8, kPrivateInput = 9, kTarget = 11, kBox = 30, kSend = 5,
    // kReceiveCaption is looked up inside kReceive, so it can have the same number as kFamilyTab.
    // In the same way kBox is found in either of the two input areas.
    kBlocked = 17, kReceive = 171, kReceiveCaption = 13, kClose = 16, kMessages = 40,
};
// clang-format on

// In the order of their tabs, from 0.
constexpr struct {
    EChatChannel channel;
    int tab;
} kChannels[] = {
    {kChatWorld, kWorldTab}, {kChatFamily, kFamilyTab}, {kChatPrivate, kPrivateTab}, {kChatCountry, kCountryTab}};

constexpr uint64_t kDaySeconds = 86400;

enum ChatError { kChatLacksLevel = 1, kChatNoFamily = 2, kChatBannedWord = 3 };
const SError kErrors[] = {
    {kChatLacksLevel, "CHAT_NOT_LEVEL"},
    {kChatNoFamily, "CHAT_NOT_FAMILY"},
    {kChatBannedWord, "CHAT_NOT_ALOEND"},
};

// Whether the player has a camp whose channel can be read. Otherwise a message gives the reason.
bool CheckCountry(const CGameUser& user) {
    const CGsCampWarMgr* war = CampWarSystem_Shared();
    if (!war) return false;
    // The refusal by the war system comes before the one for a player without a camp, which is
    // camp 0.
    const char* refusal = war->CheckOpenPanel(user) != kCampWarOk ? "CHAT_NOT_JION_COUNTRY_1"
                          : user.campWar.camp == 0                ? "CHAT_NOT_JION_COUNTRY"
                                                                  : nullptr;
    if (refusal) ShowTip(FormatText(LanStringFind(refusal), war->GetSettings().openLevel));
    return !refusal;
}

// The tabs ask MayChoose before a change, and EnterChannel then tells the chat client and draws
// the lines that it keeps. The family's tab is refused at first: MayChoose asks for the family,
// and OnFamilyTold jumps to the channel when the news has come. The window stores no history of
// its own; with each change it fills its rows again from the client's messages.
class CGameChatBackUI : public CGameBaseLayer {
public:
    bool init() override;
    void onEnter() override;
    void onExit() override;
    bool StaysBehind(EFUNC_TYPE opened) const override { return opened == kFuncChatBlockList; }

    void JumpToChannel(uint8_t channel);
    void OnFamilyTold();
    void OnLines(uint8_t channel);
    void Redraw() { Once(0, &CGameChatBackUI::ShowLines); }  // with the next frame, however much comes until then

private:
    bool MayChoose(uint8_t channel);
    void EnterChannel(uint8_t channel);
    void ShowLines(float);
    void ShowMsg(const SChatMsgMgr& kept);
    bool IsShown(const SChatMsgInfo& message) const;
    void ShowReceiving();
    void SendText();
    void ShowUserInfo(const SChatMsgInfo& message);
    // Whispers have an input area of their own. The other channels share one, so text that isn't
    // sent yet stays there when the player changes between them.
    EditBox& Box() { return Get<EditBox>({m_channel == kChatPrivate ? kPrivateInput : kInput, kBox}); }

    CTabs m_tabs;
    uint8_t m_channel = kChatWorld;
    // Set by a tap on the family's tab, until CEV_FAMILY_OWN arrives or another channel is chosen.
    bool m_awaitsFamily = false;
    CGameScrollView* m_messages = nullptr;
    std::vector<ChatMsgInfo> m_rows;
};

const RegisterWindow<CGameChatBackUI> window(kFuncChat);

CGameChatBackUI* Opened() {
    return FindWindow<CGameChatBackUI>(kFuncChat);
}

const RegisterReactions reactions("chat", [](CReactions& on) {
    on.Event(CEV_CHAT_LINES, [](uint8_t channel) {
        if (Opened()) Opened()->OnLines(channel);
    });
    on.Event(CEV_CHAT_TARGET, [] {
        if (Opened()) Opened()->JumpToChannel(kChatPrivate);
    });
    on.Event(CEV_BLOCK_LIST, [] {
        if (Opened()) Opened()->Redraw();
    });
    on.Event(CEV_FAMILY_OWN, [] {
        if (Opened()) Opened()->OnFamilyTold();
    });
});

bool CGameChatBackUI::init() {
    LoadPlist({"res/plist/chat.plist"});
    if (!GetUser() || !App()->Chat() || !LoadLayout("res/chat_back.ExportJson")) return false;
    Root()->Place(At(0, Middle().y).Anchor(kLeft));

    m_messages = Get(kMessages).Add(create<CGameScrollView>(Get(kMessages).GetSize()));
    m_messages->SetBounces(true);
    const Ref<Widget> sample = LoadGameLayout("res/chat_talk.ExportJson");
    if (!sample) return false;
    // The rows are made once, as many as a channel can keep, and are filled or hidden later. No
    // widgets are created when messages arrive.
    for (size_t i = 0; i < SChatMsgMgr::kMaxMessages; ++i) {
        Widget* row = m_messages->Add(sample->Clone());
        m_rows.emplace_back(*row).Hide();
        // Holds the index, not a pointer to the element, because m_rows moves its elements when it
        // grows. The message is looked up at the tap, so it is the one that the row shows by then.
        row->OnTap([this, i] { ShowUserInfo(m_rows[i].Message()); });
    }

    for (const auto& entry : kChannels) {
        // The entry can be held by reference, as kChannels lasts as long as the program.
        m_tabs.Add(Get<ImageView>(entry.tab), [this, &entry] { EnterChannel(entry.channel); });
    }
    m_tabs.mayChoose = [this](int index) { return MayChoose(kChannels[index].channel); };
    for (const int area : {kInput, kPrivateInput}) {
        InviteTyping(Get<EditBox>({area, kBox}), {170, 170, 190});
    }

    OnTap(kSend, [this] { SendText(); });
    OnTap(kBlocked, [] { OpenWindow(kFuncChatBlockList); });
    OnTap(kReceive, [this] {
        App()->SetIsReciveChat(!App()->IsReciveChat());
        ShowReceiving();
    });
    SetReturn(&Get(kClose));
    ShowReceiving();
    // Draws at once, so the message list and the rows have to exist by now.
    EnterChannel(kChatWorld);
    return HasAllWidgets();
}

// However it opens and closes: another window may remove it without closing it.
void CGameChatBackUI::onEnter() {
    CGameBaseLayer::onEnter();
    if (Hud()) Hud()->SetChatBackPos(true);
}

void CGameChatBackUI::onExit() {
    CGameBaseLayer::onExit();
    // Tells the chat client that no channel is on display any more, as EnterChannel tells it which
    // one is.
    if (App() && App()->Chat()) App()->Chat()->SendChangeCannel(kChatNone);
    if (Hud()) Hud()->SetChatBackPos(false);
}

// For the family this returns false even if the player has one, since the answer to
// Send_OpenFamily decides. A tap on another tab ends the wait, so that a late answer doesn't pull
// the player away from the channel chosen since.
bool CGameChatBackUI::MayChoose(uint8_t channel) {
    m_awaitsFamily = channel == kChatFamily;
    if (m_awaitsFamily && FamilyMgrSystem()) FamilyMgrSystem()->Send_OpenFamily();
    return !m_awaitsFamily && GetUser() && (channel != kChatCountry || CheckCountry(*GetUser()));
}

// The player may have asked for the channel, or may lose the family while reading it.
void CGameChatBackUI::OnFamilyTold() {
    // Reads and clears the wait in one step, so that the next news of the family isn't taken for
    // an answer to the same tap.
    const bool awaited = std::exchange(m_awaitsFamily, false);
    const bool hasFamily = GetUser() && GetUser()->family.id != 0;
    if (awaited && hasFamily) JumpToChannel(kChatFamily);
    // What remains is a player without a family. It matters only after a tap on the tab or while
    // the family's channel is open; the second case also leads back to the world channel.
    if (hasFamily || (!awaited && m_channel != kChatFamily)) return;
    if (m_channel == kChatFamily) JumpToChannel(kChatWorld);
    ShowErrorOf(kErrors, kChatNoFamily);
}

void CGameChatBackUI::JumpToChannel(uint8_t channel) {
    m_awaitsFamily = false;
    for (const auto& row : kChannels) {
        // The distance from the start of the table is the index of the tab: 0 for the world, 1 for
        // the family.
        if (row.channel == channel) m_tabs.Choose(static_cast<int>(&row - kChannels));
    }
}

void CGameChatBackUI::EnterChannel(uint8_t channel) {
    // Comes first, because ShowLines picks the messages by m_channel.
    m_channel = channel;
    Show(kInput, channel != kChatPrivate);
    Show(kPrivateInput, channel == kChatPrivate);
    App()->Chat()->SendChangeCannel(channel);
    ShowLines(0);
}

void CGameChatBackUI::OnLines(uint8_t channel) {
    // Lines for another channel need no drawing now, as EnterChannel shows all that is kept when
    // the player goes there.
    if (channel == m_channel) Redraw();
}

// Runs from the timer of Redraw or directly from EnterChannel, and doesn't use the seconds. A
// delayed call can't rely on earlier checks, so the chat and the user are looked up again.
void CGameChatBackUI::ShowLines(float) {
    const SChatMsgMgr* kept = App() && App()->Chat() ? App()->Chat()->GetChannel(m_channel) : nullptr;
    if (kept && GetUser()) ShowMsg(*kept);
}

// The oldest at the top, and the newest in sight.
void CGameChatBackUI::ShowMsg(const SChatMsgMgr& kept) {
    size_t count = 0;
    float height = 0;
    for (const SChatMsgInfo& message : kept.messages) {
        // A message that is left out takes no row, so count can fall behind the position in the
        // kept messages.
        if (!IsShown(message) || count == m_rows.size()) continue;
        m_rows[count].SetMsg(message, m_channel);
        height += m_rows[count++].Row().Height();
    }
    for (size_t i = count; i < m_rows.size(); ++i) m_rows[i].Hide();

    // The heights are known only after SetMsg, so the rows are filled in a first pass and placed
    // in a second one.
    m_messages->SetContentSize({m_messages->Width(), height});
    // With two rows of 90 and 150 in a content of 240, the upper edges are at 240 and 150.
    float top = m_messages->ContentSize().height;
    for (size_t i = 0; i < count; ++i) {
        m_rows[i].Row().Place(At(0, top).Anchor(kTopLeft));
        top -= m_rows[i].Row().Height();
    }
    m_messages->JumpToBottom();

    constexpr float kTargetWidth = 136;
    const std::string& target = App()->Chat()->GetPrivateName();
    // Without a target the text that is there stays.
    if (!target.empty()) SetText(kTarget, target);
    FitWidth(Get(kTarget), kTargetWidth);
}

bool CGameChatBackUI::IsShown(const SChatMsgInfo& message) const {
    // Only the world channel drops messages from more than a day before startTime: with a
    // startTime of 200000, those before 113600. The day is added to the message's time because
    // taking it from a small startTime would wrap around in unsigned arithmetic.
    const bool isOld = m_channel == kChatWorld && message.time + kDaySeconds < GetUser()->chat.startTime;
    return !isOld && !GetUser()->IsChatBlack(message.senderId);
}

void CGameChatBackUI::ShowReceiving() {
    SetText({kReceive, kReceiveCaption}, LanStringFind(App()->IsReciveChat() ? "UI_RECIVE" : "UI_NOT_RECIVE"));
}

// What cannot be sent stays in the box.
void CGameChatBackUI::SendText() {
    const std::string text = Box().GetText();
    // Also true for an empty text. Spaces alone are removed from the box without a message.
    if (text.find_first_not_of(' ') == std::string::npos) return Box().SetText("");
    if (!App()->NameFilter().CheckBanned(text)) {
        ShowErrorOf(kErrors, kChatBannedWord);
        return;
    }
    if (App()->Chat()->SendChatMsg(m_channel, text)) Box().SetText("");
}

void CGameChatBackUI::ShowUserInfo(const SChatMsgInfo& message) {
    // The player's own messages open no card.
    if (!GetUser() || message.senderId == GetUser()->GetDbId()) return;
    ShowPlayerCard(*this, {message.senderId, message.senderName, UserHeadFrame(message.head), message.senderLevel,
                           message.familyName});
}

}  // namespace
