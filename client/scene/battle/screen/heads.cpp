#include "client/scene/battle/screen/heads.h"

#include <algorithm>

#include "client/core/game_client.h"
#include "client/scene/battle/screen/big_skill.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/widgets.h"
#include "client/ui/kit/hero_head.h"
#include "common/data/npc_table.h"
#include "engine/pictures/progress.h"
#include "engine/pictures/sprite.h"
#include "engine/text/label.h"
#include "qo_lib/util.h"

using namespace engine;

namespace {

constexpr float kBarHeight = 150;
constexpr float kHeadScale = 1.2f;
constexpr float kStep = 135;    // from head to head
constexpr float kMargins = 90;  // of the bar, which is as wide as its heads need
constexpr float kLift = 15;     // of the heads, from the bar's middle

constexpr float kGlideSeconds = 0.2f;
constexpr char kFuryEffect[] = "res/texiao/nuqi.ExportJson";

// A bar that glides to its new value.
class CHeadGauge : public Sprite {
public:
    explicit CHeadGauge(std::string_view frame, float percent)
        : Sprite("rim_03.png"), m_fill(Put<Progress>(At(Middle()), frame)), m_percent(percent) {
        m_fill.SetPercent(percent);
    }

    void Show(float percent) {
        percent = Gauge::Clamped(percent);
        if (percent == m_percent) return;
        m_percent = percent;
        m_fill.StopActions();
        m_fill.Run(act::FillTo(kGlideSeconds, percent));
    }

private:
    Progress& m_fill;
    float m_percent;
};

}  // namespace

// One hero's head with his bars. It knows him by his id.
class CBattleHead : public Node {
public:
    explicit CBattleHead(const CGameNpc& hero) : m_heroId(hero.GetObjId()) {
        m_head = Add(CHeroHead::CreateHead(hero.GetNpcInfo()->head, hero.data.colorLevel, hero.GetNpcInfo()->campType,
                                           hero.data.starLevel),
                     At(0, 0));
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
        if (App() && static_cast<int>(App()->Config().game["battle"]["fury"]) != 0) {
            m_furyText = &m_fury->Put<Label>(At(m_fury->Middle()).Z(1), "0%", TextStyle(14).Outlined());
        }
    }
    bool init() override { return m_head != nullptr; }

    CGameNpc* FindHero() const { return FindNpc(m_heroId); }

    void UpDataHp() {
        CGameNpc* hero = FindHero();
        const CDisplayNpc* figure = FightScene() ? FightScene()->FindCreature(m_heroId) : nullptr;
        if (!hero || hero->IsDead() || !figure || figure->IsDead()) return ShowFallen();
        m_head->SetBright(true);
        const int maxHp = hero->data.Value(kAttrMaxHp);
        m_hp->Show(maxHp > 0 ? 100.0f * static_cast<float>(hero->data.hp) / static_cast<float>(maxHp) : 0);
        ShowFury(100.0f * static_cast<float>(hero->data.fury) / CGameCreature::kMaxFury);

        // Once it shines it goes on, also while the foes step in and out of his reach.
        const bool isReady = hero->data.fury >= CGameCreature::kMaxFury && hero->marks.mayUseBigSkill;
        if (!isReady) return Shine(false);
        if (IsBigSkillReady(*hero)) Shine(true);
    }

private:
    void ShowFallen() {
        m_head->SetBright(false);
        m_hp->Show(0);
        ShowFury(0);
        Shine(false);
    }

    void ShowFury(float percent) {
        m_fury->Show(percent);
        std::string text = FormatText("%.0f%%", Gauge::Clamped(percent));
        if (m_furyText && text != m_furyText->GetText()) m_furyText->SetText(std::move(text));
    }

    void Shine(bool on) {
        if (on && !m_flames)
            m_flames = AddEffect(*this, kFuryEffect, "Animation2", At(Middle()).Anchor(kMiddle).Z(998));
        if (m_flames && on != m_flames->IsVisible()) {
            m_flames->SetVisible(on);
            on ? m_flames->Resume() : m_flames->Pause();
        }
        if (on) return MoveHead();
        if (!m_shakes) return;
        m_shakes = false;
        m_head->StopActions();
        m_head->SetScale(1);
        m_head->SetPosition(Middle());
    }

    void MoveHead() {
        constexpr Vec2 kOffsets[] = {{0, 5}, {0, -5}, {-5, 0}, {5, 0}};
        if (m_shakes) return;
        m_shakes = true;
        const Vec2 way = kOffsets[qo_lib::qoRandom() % std::size(kOffsets)];
        m_head->SetScale(1.1f);
        m_head->Run(act::Sequence(
            {act::MoveTo(0.1f, Middle() + way), act::MoveTo(0.1f, Middle()), act::Call([this] { m_shakes = false; })}));
    }

    const uint32_t m_heroId;
    CHeroHead* m_head = nullptr;
    CHeadGauge* m_hp = nullptr;
    CHeadGauge* m_fury = nullptr;
    Label* m_furyText = nullptr;
    Armature* m_flames = nullptr;
    bool m_shakes = false;
};

CHeadBar::CHeadBar(std::function<bool()> takesTaps)
    : NineSlice("ui_23.png", {0, kBarHeight}), m_takesTaps(std::move(takesTaps)) {
}

void CHeadBar::CreateHero() {
    std::vector<CGameNpc*> heroes;
    ForEachFighter([&heroes](CGameNpc& npc, CDisplayNpc&) {
        if (IsOwn(npc) && !npc.creatorId) heroes.push_back(&npc);
    });
    std::stable_sort(heroes.begin(), heroes.end(),
                     [](const CGameNpc* a, const CGameNpc* b) { return a->formationSlot < b->formationSlot; });

    SetSize({kStep * static_cast<float>(heroes.size()) + kMargins, Height()});
    float x = Width() / 2 + kStep * static_cast<float>(heroes.size() - 1) / 2;
    for (const CGameNpc* hero : heroes) {
        CBattleHead* head =
            Add(create<CBattleHead>(*hero), At(x, Height() / 2 + kLift).Scale(kHeadScale).Tag(hero->formationSlot));
        x -= kStep;
        if (!head) continue;
        m_heads.push_back(head);
        TouchListener& listener = head->ListenToTouches();
        listener.swallows = true;
        listener.began = [this, head](Touch& touch) {
            CGameNpc* tapped = head->IsHit(touch.point) && m_takesTaps() ? head->FindHero() : nullptr;
            if (!tapped || tapped->IsDead() || !tapped->marks.mayUseBigSkill) return false;
            CastBigSkill(*tapped);
            return true;
        };
    }
}

void CHeadBar::UpDataHeroHead() {
    for (CBattleHead* head : m_heads) head->UpDataHp();
}
