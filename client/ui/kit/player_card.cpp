/*
 * Shows a card about another player, with buttons to whisper to and to block that player. The
 * window owns its data, fills the layout from it once in init, and uses it again when a button is
 * tapped. Whispering goes through the chat window and the chat client, blocking through a
 * broadcast event.
 */
#include "client/ui/kit/player_card.h"

#include <utility>

#include "client/core/chat/chat_client.h"
#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/ui/framework/windows.h"
#include "common/model/user/user.h"
#include "common/world/events.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

enum WidgetTag { kClose = 10, kHead = 31, kLevel = 34, kChat = 42, kBlock = 43, kName = 116, kFamily = 117 };

constexpr int kCardZ = 300;
constexpr float kNameWidth = 250;

class CGameChatUserInfoUI : public CGameBaseLayer {
public:
    explicit CGameChatUserInfoUI(SPlayerCard player) : m_player(std::move(player)) {}

    bool init() override {
        if (!GetUser() || !LoadLayout("res/chat_info.ExportJson")) return false;
        SetReturn(&Get(kClose));
        Get<ImageView>(kHead).SetFrame(m_player.head);
        Format(kLevel, m_player.level);
        SetText(kName, m_player.name);
        SetText(kFamily, m_player.family);
        // Done after the texts are set, because the fit depends on their final width.
        for (const int text : {kName, kFamily}) FitWidth(Get(text), kNameWidth);
        OnTap(kChat, [this] { Whisper(); });
        OnTap(kBlock, [this] { Block(); });
        return HasAllWidgets();
    }

private:
    void Whisper() {
        // The lines below still read m_player, so the card must outlive this call.
        CloseSoon();
        if (!FindWindow(kFuncChat)) OpenWindow(kFuncChat);  // to open it again would drop it, and this card with it
        if (App()) App()->Chat()->SetPrivateInfo(m_player.id, m_player.name);
    }

    void Block() {
        CloseSoon();
        // A local that the handlers get by pointer, so they must copy what they want to keep.
        const SUserValues::BlockedPlayer blocked{m_player.id, m_player.name, m_player.head,
                                                 static_cast<int16_t>(m_player.level)};
        Broadcast(CEV_BLOCK_PLAYER, &blocked);
    }

    const SPlayerCard m_player;
};

}  // namespace

void ShowPlayerCard(Node& parent, SPlayerCard player) {
    parent.Add(create<CGameChatUserInfoUI>(std::move(player)), kCardZ);
}
