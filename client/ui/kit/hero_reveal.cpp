/*
 * Plays a sequence of effects around a received hero and ends with a button. onEnter drops the
 * star, 1.5 seconds later liHuaAction starts the curtain, and 0.1 seconds after that the figure
 * and the spots of light follow. A frame event of the curtain brings name and button through
 * ShowName, and the button's handler closes the window and calls the caller's function.
 */
#include "client/ui/kit/hero_reveal.h"

#include <utility>

#include "client/core/game_client.h"
#include "client/data/file_names.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/actions.h"
#include "client/ui/kit/hero_head.h"
#include "common/data/npc_table.h"
#include "engine/figures/armature.h"
#include "engine/figures/skeleton.h"
#include "engine/pictures/sprite.h"
#include "qo_lib/util.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kBanner = 1, kLight = 2, kFigure = 3, kStars = 4,
    kPlate = 5, kName = 6, kOk = 7, kFragmentNote = 10,
    kDais = 13, kCrest = 14, kLaurel = 15, kTitle = 16,
};
// clang-format on

constexpr int kZ = 899;
constexpr int kSpotsZ = 1;
constexpr int kLayoutZ = 2;
constexpr char kCurtain[] = "res/texiao/jiaoseguangmu.ExportJson";

// A star falls and bursts, and the hero steps out of a curtain of light. The button comes last.
class CGameHeroEffect : public CGameBaseLayer {
public:
    CGameHeroEffect(const SNpc& npc, bool asFragments, std::function<void()> then)
        : CGameBaseLayer(255), m_npc(npc), m_asFragments(asFragments), m_then(std::move(then)) {}

    bool init() override;
    void onEnter() override;
    void onExit() override;

private:
    void FallingStar();
    void liHuaAction();
    void displayNpc();
    void PutHalo();
    void randomGuanBan();
    void addGuanBan(float);
    void guanbanAction();
    void ShowName();
    void EndPanel();
    // Counts on an opacity of 0, which init has set on the widgets it is used for.
    void FadeIn(const CTagPath& path, float seconds, float delay = 0) {
        Get(path).Run(act::Sequence({act::Wait(delay), act::FadeIn(seconds)}));
    }

    // A copy, so the window doesn't depend on the table's row while it runs.
    const SNpc m_npc;
    const bool m_asFragments;
    const std::function<void()> m_then;
    int m_spots = 0;
    bool m_isNamed = false;
    bool m_isPanel = false;  // one of the open ones
};

bool CGameHeroEffect::init() {
    LoadPlist({"res/plist/heroeffect.plist"});
    scaleToWinSize(Put<Sprite>(At(Middle()), "beijing00.png"));
    if (!LoadLayout("res/heroeffect.ExportJson")) return false;
    Root()->SetZ(kLayoutZ);

    SetText({kBanner, kTitle}, LanStringFind(m_asFragments ? "UI_HERO_SOULS" : "UI_HERO_NEW"));
    SetText(kName, m_npc.name);
    FitWidth(Get(kName), Get(kPlate).Width() - 40);
    for (const int tag : {kPlate, kOk, kFragmentNote, kDais, kCrest, kLaurel}) {
        // Cascading lets the pictures and texts inside fade along with their parent.
        Get(tag).CascadeOpacity(true);
        Get(tag).SetOpacity(0);
    }
    Show(kOk, false);
    Show(kFragmentNote, m_asFragments);
    Get(kBanner).SetScale(0);
    return HasAllWidgets();
}

void CGameHeroEffect::onEnter() {
    CGameBaseLayer::onEnter();
    App()->Panels().OpenPanel(kPanelHeroReveal);
    m_isPanel = true;
    if (!m_npc.sound.empty()) App()->Sound().PlayEffectMusic(m_npc.sound);
    App()->Sound().PlayEffectMusic(kSoundChest);
    FallingStar();
}

void CGameHeroEffect::onExit() {
    CGameBaseLayer::onExit();
    EndPanel();
    UnloadArmatureFile(kCurtain);
}

void CGameHeroEffect::EndPanel() {
    // Both the tap on OK and onExit come here; the exchange lets just the first of them close the
    // panel.
    if (std::exchange(m_isPanel, false) && App()) App()->Panels().ClosePanel(kPanelHeroReveal);
}

void CGameHeroEffect::FallingStar() {
    // Shrinks from 15 times its size in 1 second, fades for 0.5 and removes itself, so it is gone
    // when liHuaAction starts at 1.5.
    Sprite& star = Put<Sprite>(At(Middle()).Scale(15).Z(kLayoutZ + 1), "xingxing00.png");
    star.Run(
        act::Sequence({act::Together({act::ScaleTo(1, 1), act::RotateBy(1, 360)}), act::FadeOut(0.5f), act::Remove()}));

    // Waits until the star has reached its final size, then overshoots to 1.15 before it settles
    // at 1.
    Get(kBanner).Run(act::Sequence({act::Wait(1), act::ScaleTo(0.2f, 1.15f), act::ScaleTo(0.1f, 1)}));
    FadeIn(kDais, 0.5f, 1);
    FadeIn(kCrest, 0.5f, 1.5f);
    FadeIn(kLaurel, 0.5f, 2);
    After(1.5f, [this] { liHuaAction(); });
}

void CGameHeroEffect::liHuaAction() {
    // Scheduled before the curtain is tried, so the hero appears even when the curtain can't be
    // shown.
    After(0.1f, [this] {
        displayNpc();
        randomGuanBan();
    });
    const Ref<Armature> curtain = Armature::FromFile(kCurtain);
    // Without the animation no frame event will come, and the OK button would never appear.
    if (!curtain || !curtain->Play("Animation2")) return ShowName();
    curtain->SetSpeed(0.5f);
    curtain->OnFrameEvent([this](const std::string& name) {
        if (name == "xianshi") ShowName();
    });
    Root()->Add(curtain, At(Get(kLight).Position()).Z(Get(kLight).Z()));
}

void CGameHeroEffect::displayNpc() {
    std::string skeleton;
    std::string atlas;
    GetNpcFileNames(m_npc.avatar, skeleton, atlas);
    if (Skeleton* figure = Root()->Add(create<Skeleton>(skeleton, atlas), Get(kFigure).GetPlacement())) {
        figure->SetOpacity(0);
        figure->SetMix(0.2f);
        figure->Play("skill");
        figure->Queue("idle", true);
        figure->Run(act::FadeIn(0.5f));
        PutHalo();
    }
    if (Node* stars = Root()->Add(CreateStartNode(m_npc.defaultStartLevel, 0), Get(kStars).GetPlacement())) {
        stars->SetAnchor(kMiddle);
        // The row itself draws nothing; without the cascade its stars would be visible at once.
        stars->CascadeOpacity(true);
        stars->SetOpacity(0);
        stars->Run(act::FadeIn(0.5f));
    }
}

void CGameHeroEffect::PutHalo() {
    constexpr float kBehindTheFigure = 130;
    Sprite& halo =
        Root()->Put<Sprite>(At(Get(kFigure).Position() + Vec2{0, kBehindTheFigure}).Z(2), "decorate_125.png");
    halo.SetScale(1.5f);
    halo.SetOpacity(0);
    halo.Run(act::FadeTo(0.5f, 200));
    halo.Run(act::Forever(act::RotateBy(3, 360)));
}

void CGameHeroEffect::randomGuanBan() {
    // A budget that addGuanBan uses up in small batches, so the spots start blinking at different
    // times.
    m_spots = qo_lib::qoRandom(10, 5);
    Every(0.1f, &CGameHeroEffect::addGuanBan);
}

void CGameHeroEffect::addGuanBan(float) {
    if (m_spots < 1) StopTimer(&CGameHeroEffect::addGuanBan);
    const int count = qo_lib::qoRandom(3, 1);
    for (int i = 0; i < count; ++i) guanbanAction();
    m_spots -= count;
}

// A spot of light that appears and disappears somewhere in the hall.
void CGameHeroEffect::guanbanAction() {
    Sprite& spot = Put<Sprite>(At(0, 0).Z(kSpotsZ), "guangban.png");
    spot.SetScale(qo_lib::qoRandom(15, 5) / 10.f);
    const Size size = spot.Box().GetSize();
    // The range for the spot's lower left corner that keeps all of it inside. In a width of 960 a
    // spot of 100 leaves 860; a share of 1 puts its middle at 860 + 50 = 910 and its edge at 960.
    // The scale has to be set before the box is measured.
    const Size room{Width() - size.width, Height() - size.height};
    const Vec2 share{qo_lib::qoRandom(1001, 0) / 1000.f, qo_lib::qoRandom(1001, 0) / 1000.f};
    spot.SetPosition(room.At(share) + size.Middle());
    spot.SetOpacity(0);
    spot.Run(act::Forever(act::Sequence({act::FadeIn(0.8f), act::Wait(0.2f), act::FadeOut(0.8f), act::Wait(0.4f)})));
}

void CGameHeroEffect::ShowName() {
    // Both the fallback and the curtain's event lead here; a second pass would start the fades and
    // the timer again.
    if (std::exchange(m_isNamed, true)) return;
    FadeIn(kPlate, 1);
    Show(kOk, true);
    FadeIn(kOk, 1);
    if (m_asFragments) {
        constexpr float kSeconds = 0.3f;
        // Doubles and then halves, 2 * 0.5 = 1, so the note ends at the size it began with.
        Get(kFragmentNote)
            .Run(act::Sequence(
                {act::Together({act::FadeIn(kSeconds), act::ScaleBy(kSeconds, 2)}), act::ScaleBy(kSeconds, 0.5f)}));
    }
    // The button gets its handler once its fade of 1 second is over.
    After(1, [this] {
        OnTap(kOk,
              [this] {
                  CloseSoon();
                  EndPanel();  // the next hero may come before this window has closed
                  if (m_then) m_then();
              },
              {1.1f});
    });
}

}  // namespace

void RevealHero(uint32_t npcId, bool asFragments, std::function<void()> then) {
    if (!Windows()) return;
    if (const SNpc* npc = ResFindNpc(static_cast<int>(npcId))) {
        Windows()->Add(create<CGameHeroEffect>(*npc, asFragments, std::move(then)), kZ);
    } else if (then) {
        // A hero without a row still continues the caller's chain, so several reveals in a row
        // don't stall.
        then();
    }
}
