/*
 * A tap asks the game's script for the next speed, and the answer is stored in the game client as
 * the one shared value. ShowSpeed then copies that value to the label and to the running fight
 * scene. Entering the scene takes the same last step, so a new battle starts at the speed chosen
 * before.
 */
#include "client/scene/battle/screen/speed_button.h"

#include <algorithm>

#include "client/core/game_client.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/ui/framework/press.h"
#include "common/data/language.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"
#include "common/systems/campaign/stage_tables.h"

using namespace engine;

namespace {

constexpr float kTipSeconds = 3;

}  // namespace

CSpeedButton::CSpeedButton(std::function<bool()> takesTaps)
    : Sprite("speedup.png"),
      m_speed(Put<Label>(At(Middle()), "", TextStyle(26).Outlined())),
      m_tip(Put<Label>(At(Width(), -2).Anchor(kTopRight), "", TextStyle(20).Outlined())) {
    // The condition is asked at each tap, not once here, so the button can stop reacting and start
    // again during a fight.
    MakeButton(*this, [this, takesTaps = std::move(takesTaps)] {
        if (takesTaps()) ChangeGameSpeed();
    });
}

void CSpeedButton::onEnter() {
    Sprite::onEnter();
    ShowSpeed();
}

void CSpeedButton::ChangeGameSpeed() {
    const CMap* map = FightMap();
    if (!map || !GetUser()) return;
    bool isAllowed = false;
    int speed = 1;
    const char* tip = nullptr;
    // The script gets the map's type, the stage's id or 0, the user's id and the current speed. If
    // the call fails, speed, label and tip all stay as they were.
    if (!CallScript("CGameMapUI_PVE::ChangeGameSpeed script error: %s", "IsOpenGameSpeed", "iiii:bis",
                    static_cast<int>(map->type), map->stage ? map->stage->id : 0,
                    static_cast<int>(GetUser()->GetObjId()), std::max(App()->GetGameSpeed(), 1), &isAllowed, &speed,
                    &tip)) {
        return;
    }
    if (isAllowed) App()->setGameSpeed(speed);
    m_tip.SetText(!isAllowed && tip ? tip : "");
    // Without this, the Hide left from an earlier tap would cut the new tip short.
    m_tip.StopActions();
    m_tip.Run(act::Sequence({act::Show(), act::Wait(kTipSeconds), act::Hide()}));
    ShowSpeed();
}

void CSpeedButton::ShowSpeed() {
    const int speed = std::max(App()->GetGameSpeed(), 1);
    m_speed.SetText(FormatText(LanStringFind("JIA_SU"), speed));
    if (FightScene()) FightScene()->SetGameSpeed(static_cast<float>(speed));
}
