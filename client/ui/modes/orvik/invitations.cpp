// Invitations from other players to their rooms, wherever the player is.

#include <memory>
#include <vector>

#include "client/core/reactions.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/map_scene.h"
#include "client/systems/orvik_client.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/tip_layer.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"

using namespace engine;

namespace {

constexpr int kOverBattleZ = 10000;

// One invitation on screen. Several can stand side by side until the player accepts one.
class CInvitation : public CGameTipLayer {
public:
    explicit CInvitation(const SOrvikInvitation& invitation) {
        setTipText(FormatText(LanStringFind("ORVIKE_INVITE_INFO"), WithoutMarkup(invitation.inviter), invitation.level,
                              invitation.seats, invitation.seats));
        // The invitation is captured by value, because the queue it came from is cleared soon
        // after this layer is created.
        setTouchOkCallBack([this, invitation] {
            // If the agreement fails, the other invitations stay, so the player can still accept
            // one of them.
            if (OrvikSystem()->OnInviteAgree(invitation)) CloseOthers();
        });
    }

private:
    void CloseOthers() {
        for (const Ref<Node>& other : Parent()->Children()) {
            // The parent holds other nodes too, so the cast picks out the invitations.
            if (other.Get() != this && dynamic_cast<CInvitation*>(other.Get())) other->Remove();
        }
    }
};

// The HUD, or a battle's scene; null for a moment between the two.
Node* Ground() {
    if (Windows()) return Windows();
    return FightScene();
}

const RegisterReactions reactions("orvik_invitations", [](CReactions& on) {
    // Shared by both reactions below, which outlive this function.
    const auto waiting = std::make_shared<std::vector<SOrvikInvitation>>();
    on.Event(CEV_ORVIK_INVITED, [waiting](const SOrvikInvitation* invitation) { waiting->push_back(*invitation); });
    on.EveryTick([waiting] {
        // Without a ground the queue is kept, and the next tick tries again.
        Node* ground = waiting->empty() ? nullptr : Ground();
        if (!ground) return;
        for (const SOrvikInvitation& invitation : *waiting) {
            // Over a battle the invitation needs its own height, since it is added straight to the
            // scene.
            ground->Add(create<CInvitation>(invitation), Windows() ? kQuestionZ : kOverBattleZ);
        }
        waiting->clear();
    });
});

}  // namespace
