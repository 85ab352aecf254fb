/*
 * Shows one player nearby and lets the user challenge them. A tap on the fight button first checks
 * the opponent's level, then whether the user may fight at all, and shows the first error found.
 * If both pass, the opponent is stored in the duel system and the line-up opens. The challenge is
 * sent only when that line-up is started.
 */
#include "client/ui/modes/lbs/player_card.h"

#include "client/core/chat/chat_client.h"
#include "client/systems/lbs_client.h"
#include "client/ui/framework/base_layer.h"
#include "client/ui/line_up/line_up.h"
#include "client/ui/modes/lbs/errors.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

enum WidgetTag { kClose = 10, kHead = 16, kName = 21, kDistance = 23, kServer = 25, kFight = 26 };

constexpr float kNameWidth = 270;
constexpr int kCardZ = 100;

class CGamLBSRoloUI : public CGameBaseLayer {
public:
    // The card owns its copy of the player, so it doesn't depend on the list of the hall.
    explicit CGamLBSRoloUI(BaiDuUserInfo player) : m_player(std::move(player)) {}

    bool init() override {
        if (!GetUser() || !LoadLayout("res/lbsfight_info.ExportJson")) return false;
        SetReturn(&Get(kClose));
        Get<ImageView>(kHead).SetFrame(m_player.headPicture);
        Format(kServer, m_player.serverId);
        SetText(kName, m_player.name);
        FitWidth(Get(kName), kNameWidth);
        SetText(kDistance, FormatText(LanStringFind("UI_LBS_KM"), m_player.distance));
        OnTap(kFight, [this] { TouchEvent_Button_Fight(); });
        return HasAllWidgets();
    }

private:
    void TouchEvent_Button_Fight() {
        if (!GetUser() || !LBSSystem()) return;
        if (m_player.level < CGsLBSMgr::GetFindLevel()) return ShowLbsError(kLbsOpponentLacksLevel);
        if (const LBSError error = CGsLBSMgr::CheckEnterFight(*GetUser())) return ShowLbsError(error);
        // The line-up request below carries no opponent, so the choice must be stored before it
        // opens.
        LBSSystem()->SetClickUser({m_player.userId, m_player.name, m_player.serverId});
        CloseSoon();
        ChooseLineUp({kLineUpDuelAsk});
    }

    const BaiDuUserInfo m_player;
};

}  // namespace

void ShowDuelist(Node& parent, const BaiDuUserInfo& player) {
    parent.Add(create<CGamLBSRoloUI>(player), kCardZ);
}
