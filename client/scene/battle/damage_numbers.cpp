#include "client/scene/battle/damage_numbers.h"

#include "client/core/game_client.h"
#include "client/scene/battle/display_npc.h"
#include "client/scene/battle/held_events.h"
#include "client/scene/battle/map_scene.h"
#include "client/ui/kit/ui_text.h"
#include "common/battle/round/round_fight.h"
#include "common/battle/round/round_fighter.h"
#include "common/data/language.h"
#include "common/expr/damage_data.h"
#include "common/model/creature/npc.h"
#include "engine/text/label.h"
#include "qo_lib/util.h"

using namespace engine;

namespace {

constexpr int kSmallestShownHeal = 100;
constexpr int kLargestShownHeal = 49999;
constexpr float kRiseSeconds = 0.5f;
constexpr float kFadeSeconds = 1;
constexpr float kPopScale = 0.6f;
constexpr float kCriticalPopScale = 1.8f;

bool IsShownHeal(int32_t value) {
    return value <= -kSmallestShownHeal && value >= -kLargestShownHeal;
}

Ref<Node> MakeNumber(const SDamageData& damage) {
    if (!damage.Has(SDamageData::kHit)) return Sprite::FromFrame("miss.png");
    if (damage.Has(SDamageData::kResisted)) return Sprite::FromFrame("immune.png");
    if (damage.Has(SDamageData::kImmune)) return Sprite::FromFrame("damage_immune.png");
    if (damage.value > 0) {  // the cell of "/" holds the minus
        const std::string text = "/" + std::to_string(damage.value);
        if (damage.Has(SDamageData::kCritical)) {
            return create<Label>(text, GlyphStrip{"res/font/crit_number.png", {30, 38}, '/'});
        }
        return create<Label>(text, GlyphStrip{"res/font/hurt_number.png", {20, 26}, '/'});
    }
    if (!IsShownHeal(damage.value)) return nullptr;
    return MakeRisingText(FormatText(LanStringFind("MSG_HP_ADD"), -damage.value), {0, 204, 0},
                          "res/font/font_blue.fnt");
}

void Rise(CMapScene& scene, CDisplayNpc& figure, const Ref<Node>& picture, float fromScale) {
    if (!picture) return;
    const int across = qo_lib::qoRandom() % 41 - 20;
    const int up = qo_lib::qoRandom() % 21 + 20;
    picture->SetAnchor(kMiddle);
    picture->SetPosition(figure.NextNumberPlace());
    picture->SetScale(fromScale);
    picture->SetOpacity(128);  // it can be read from the first moment on
    scene.CreatureLayer().Add(picture, figure.Z() + 1);
    picture->Run(act::Sequence({
        act::EaseOut(act::Together({act::FadeIn(kRiseSeconds),
                                    act::MoveBy(kRiseSeconds, {static_cast<float>(across), static_cast<float>(up)}),
                                    act::ScaleTo(kRiseSeconds, 1)})),
        act::FadeOut(kFadeSeconds),
        act::Remove(),
    }));
}

}  // namespace

Ref<Node> MakeRisingText(const std::string& text, Color color, const char* pictureFont) {
    constexpr int kOutlineFont = 1;
    int type = 0;
    App()->Config().game.GetEntry("font", "type", &type);
    TextStyle style = TextStyle(24, color).Outlined();
    if (type != kOutlineFont) style.font = pictureFont;
    return create<CGameUiText>(text, style);
}

void ShowDamage(CMapScene& scene, const SDamageDataEvent& event) {
    const CDisplayNpc* figure = scene.FindCreature(event.damage.creatureId);
    CGameNpc* npc = figure ? figure->GetNpc() : nullptr;
    if (!npc) return;
    // The replay will show it.
    const RoundFightNpc* fighter = npc->GetRoundAI();
    if (fighter && fighter->GetRoom().GetMode() == RoundFightInfo::kLive) {
        return fighter->GetRoom().AddDmg(*fighter, event.damage);
    }
    const bool isMutedHeal = IsShownHeal(event.damage.value) && event.damage.Has(SDamageData::kMuted);
    if (!isMutedHeal) ShowDamage(scene, npc->GetObjId(), event.damage);
}

void ShowDamage(CMapScene& scene, uint32_t creatureId, const SDamageData& damage) {
    CDisplayNpc* figure = scene.FindCreature(creatureId);
    if (!figure) return;
    const bool isHit =
        damage.Has(SDamageData::kHit) && !damage.Has(SDamageData::kResisted) && !damage.Has(SDamageData::kImmune);
    if (isHit) figure->UpdateHpBar();
    const bool critical = isHit && damage.Has(SDamageData::kCritical);
    Rise(scene, *figure, MakeNumber(damage), critical ? kCriticalPopScale : kPopScale);
}

void ShowKill(CMapScene& scene, uint32_t killerId) {
    if (CDisplayNpc* figure = scene.FindCreature(killerId)) {
        Rise(scene, *figure, Sprite::FromFrame("killman.png"), kPopScale);
    }
}
