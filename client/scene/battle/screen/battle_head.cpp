/*
 * Shows one hero's portrait with bars for hp and fury, and makes it glow and shake while the
 * ultimate waits. The constructor reads name, picture and stars once, whereas UpDataHp looks the
 * hero up by id at each call and sets the bars from its present data. The glow needs a target to
 * start, but just full fury and permission to last. AwaitsTap reads whether the flames are
 * visible, so its answer is as fresh as the last UpDataHp.
 */
#include "client/scene/battle/screen/battle_head.h"

#include <utility>

#include "client/core/game_client.h"
#include "client/scene/battle/screen/big_skill.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/widgets.h"
#include "client/ui/kit/hero_head.h"
#include "common/battle/ai/ai_object.h"
#include "common/data/npc_table.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/progress.h"
#include "engine/pictures/sprite.h"
#include "engine/text/label.h"
#include "qo_lib/util.h"

using namespace engine;

namespace {

constexpr float kGlideSeconds = 0.2f;
constexpr char kFuryEffect[] = "res/texiao/nuqi.ExportJson";

}  // namespace

// A bar that glides to its new value.
class CHeadGauge : public Sprite {
public:
    explicit CHeadGauge(std::string_view frame, float percent)
        : Sprite("rim_03.png"), m_fill(Put<Progress>(At(Middle()), frame)), m_percent(percent) {
        m_fill.SetPercent(percent);
    }

    // m_percent is the value the bar is heading for, not what it shows in mid-glide. Calls with an
    // unchanged value therefore return early and let the running glide finish.
    void Show(float percent) {
        percent = Gauge::Clamped(percent);
        if (percent == m_percent) return;
        m_percent = percent;
        // Otherwise the old glide would go on beside the new one and pull the fill to its own
        // value.
        m_fill.StopActions();
        m_fill.Run(act::FillTo(kGlideSeconds, percent));
    }

private:
    Progress& m_fill;
    float m_percent;
};

CBattleHead::CBattleHead(const CGameNpc& hero) : m_heroId(hero.GetObjId()) {
    m_head = Add(CHeroHead::CreateHead(hero.GetNpcInfo()->head, hero.data.colorLevel, hero.GetNpcInfo()->campType,
                                       hero.data.starLevel),
                 At(0, 0));
    // The bars stay null then, and init() returns false. UpDataHp relies on a head that passed
    // init().
    if (!m_head) return;
    SetSize(m_head->GetSize());
    SetAnchor(kMiddle);
    m_head->SetPosition(Middle());

    const float x = Width() / 2;
    m_hp = &Put<CHeadGauge>(At(x, -14), "progress_04.png", 100.0f);
    m_fury = &Put<CHeadGauge>(At(x, -31), "progress_03.png", 0.0f);
    auto& plate = Put<NineSlice>(At(x, Height() + 18), "battlename.png", Size{Width() + 8, 24});
    auto& name = plate.Put<Label>(At(plate.Middle()), hero.GetNpcInfo()->name, TextStyle(16).Outlined());
    FitWidth(name, plate.Width() - 8);
    // With a fury setting of 0, or without the app, m_furyText stays null, which ShowFury allows
    // for.
    if (App() && static_cast<int>(App()->Config().game["battle"]["fury"]) != 0) {
        m_furyText = &m_fury->Put<Label>(At(m_fury->Middle()).Z(1), "0%", TextStyle(14).Outlined());
    }
}

CGameNpc* CBattleHead::FindHero() const {
    return FindNpc(m_heroId);
}

void CBattleHead::UpDataHp() {
    CGameNpc* hero = FindHero();
    const CDisplayNpc* figure = FightScene() ? FightScene()->FindCreature(m_heroId) : nullptr;
    if (!hero || hero->IsDead() || !figure || figure->IsDead()) return ShowFallen();
    m_head->SetBright(true);
    const int maxHp = hero->data.Value(kAttrMaxHp);
    // 450 of 600 hp gives 75. A maximum of 0 shows an empty bar instead of dividing by zero.
    m_hp->Show(maxHp > 0 ? 100.0f * static_cast<float>(hero->data.hp) / static_cast<float>(maxHp) : 0);
    ShowFury(100.0f * static_cast<float>(hero->data.fury) / CGameCreature::kMaxFury);

    // Once it glows, it keeps glowing even while foes step in and out of reach.
    const bool isReady = hero->data.fury >= CGameCreature::kMaxFury && hero->marks.mayUseBigSkill;
    if (!isReady) return Shine(false);
    if (IsBigSkillReady(*hero)) Shine(true);
}

bool CBattleHead::AwaitsTap() const {
    // A hero without an AI counts as waiting too, as nothing else would cast for it.
    const CGameNpc* hero = FindHero();
    return m_flames && m_flames->IsVisible() && hero && !(hero->GetAI() && hero->GetAI()->bigSkillFirst);
}

void CBattleHead::ShowFallen() {
    m_head->SetBright(false);
    m_hp->Show(0);
    ShowFury(0);
    Shine(false);
}

void CBattleHead::ShowFury(float percent) {
    m_fury->Show(percent);
    std::string text = FormatText("%.0f%%", Gauge::Clamped(percent));
    if (m_furyText && text != m_furyText->GetText()) m_furyText->SetText(std::move(text));
}

void CBattleHead::Shine(bool on) {
    // The effect is loaded at the first glow. Later it is just hidden and paused, or shown and
    // resumed.
    if (on && !m_flames) m_flames = AddEffect(*this, kFuryEffect, "Animation2", At(Middle()).Anchor(kMiddle).Z(998));
    if (m_flames && on != m_flames->IsVisible()) {
        m_flames->SetVisible(on);
        on ? m_flames->Resume() : m_flames->Pause();
    }
    // Repeated calls with true are wanted: each lets MoveHead start another shake once the last
    // one has ended.
    if (on) return MoveHead();
    // StopActions also drops the Call that would clear this flag. If it stayed set, the head would
    // never shake again.
    m_shakes = false;
    m_head->StopActions();
    m_head->SetScale(1);
    m_head->SetPosition(Middle());
}

void CBattleHead::MoveHead() {
    constexpr Vec2 kOffsets[] = {{0, 5}, {0, -5}, {-5, 0}, {5, 0}};
    if (m_shakes) return;
    m_shakes = true;
    const Vec2 way = kOffsets[qo_lib::qoRandom() % std::size(kOffsets)];
    m_head->SetScale(1.1f);
    m_head->Run(act::Sequence(
        {act::MoveTo(0.1f, Middle() + way), act::MoveTo(0.1f, Middle()), act::Call([this] { m_shakes = false; })}));
}
