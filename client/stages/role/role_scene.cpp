/*
 * Builds the waiting screen and adds the queue panel, the name dialog and the loading text when
 * they are first needed; after that they are only shown or hidden. An OK in the dialog comes back
 * through its callback to TouchEditNameOk, which checks the name and hands it to the role stage. A
 * name that was sent swaps the dialog for the loading text, and a refusal swaps them back through
 * addCreateName.
 */
#include "client/stages/role/role_scene.h"

#include "client/core/fonts.h"
#include "client/core/game_client.h"
#include "client/stages/role/create_role.h"
#include "client/stages/role/queue_tip.h"
#include "client/stages/role/role_stage.h"
#include "client/systems/misc_client.h"
#include "client/ui/framework/tip_box.h"
#include "client/ui/kit/actions.h"
#include "engine/figures/skeleton.h"
#include "engine/pictures/sprite.h"
#include "engine/text/label.h"

using namespace engine;

namespace {

constexpr int kHeroesZ = 1;
constexpr int kTextsZ = 2;
constexpr int kNameEntryZ = 9998;  // and its tag

// The figures that wait for the new player at the gate.
constexpr struct {
    const char* figure;
    Vec2 feet;   // across from the screen's middle; upwards as a share of its height
    Vec2 scale;  // a figure looks to the left
    float pace;  // so that they do not breathe in step
} kHeroes[] = {
    {"res/npc/archer", {405, 0.31f}, {0.92f, 0.92f}, 0.9f},
    {"res/npc/mage", {328, 0.1f}, {1.2f, 1.2f}, 0.8f},
    {"res/npc/knight", {-345, 0.1f}, {-1.35f, 1.35f}, 1},
};

}  // namespace

bool CGameCreateCharScene::init() {
    // App() is tested first, because the paths and the configuration below come from it.
    if (!App() || !CGameBaseScene::init()) return false;
    LoadPlist({kCommonSheet, "res/plist/picture_8.plist", App()->GetLocalPath() + "res/plist/editname.plist",
               GetFontPath() + "picture_openfunc_editname.plist"},
              false);
    m_background = &Put<Sprite>(At(Middle()), "picture_01.png");
    scaleToWinSize(*m_background);
    if (const int fontType = App()->Config().game["font"]["type"]; fontType == 0) {
        Put<Sprite>(At(Middle().x, 10).Anchor(kBottom).Z(kTextsZ), "font_244.png");
    }
    return true;
}

void CGameCreateCharScene::updateWaitTip(int32_t position) {
    if (!m_queueTip) m_queueTip = &Put<CQueueTip>(At(Middle()).Z(kTextsZ));
    m_queueTip->SetPlace(position);
    m_queueTip->SetVisible(true);
}

void CGameCreateCharScene::hideWaitTip() {
    if (m_queueTip) m_queueTip->SetVisible(false);
}

void CGameCreateCharScene::addCreateName() {
    if (!m_nameEntry) {
        m_nameEntry = Add(create<CGameCreateRole>(), kNameEntryZ, kNameEntryZ);
        // The pointer stays null after a failure, so the next call tries again. The loading text
        // is made only together with the dialog, so the lines after this block can use both
        // without a test.
        if (!m_nameEntry) return;
        m_nameEntry->setTouchOkCall([this](const std::string& name) { return TouchEditNameOk(name); });
        ShowCityGate();

        const TextStyle style = TextStyle(30).Outlined();
        m_loadingText = &Put<NineSlice>(At(Middle()).Z(kTextsZ), "shade_19.png", Size{640, 60});
        m_loadingText->Put<Label>(At(m_loadingText->Middle()), LanStringFind("UI_SETNAME_LOADING_RES"), style);
    }
    m_loadingText->SetVisible(false);
    m_nameEntry->SetVisible(true);
    // Submit left the dialog locked when the name was sent; without this, the player could not
    // correct a refused name.
    m_nameEntry->Unlock();
}

void CGameCreateCharScene::ShowCityGate() {
    m_background->SetFrame("quor.png");
    // The sprite now shows another picture, so its fit to the window is worked out again.
    scaleToWinSize(*m_background);
    for (const auto& hero : kHeroes) {
        const std::string file = hero.figure;
        // On a screen 1000 high, the archer stands 405 right of the middle and 310 up. The
        // knight's negative horizontal scale turns him to face the others.
        const Placement place = At(Middle().x + hero.feet.x, Height() * hero.feet.y).Z(kHeroesZ);
        Skeleton* figure = Add(create<Skeleton>(file + ".json", file + ".atlas"), place);
        // A figure that can't be created is left out, and the others still appear.
        if (!figure) continue;
        figure->SetScale(hero.scale);
        figure->SetSpeed(hero.pace);
        figure->Play("idle", true);
    }
}

void CGameCreateCharScene::RefuseName() {
    addCreateName();
    AddOutGame(this, LanStringFind("UI_CHANGE_ERROR"));
}

bool CGameCreateCharScene::TouchEditNameOk(const std::string& name) {
    // The cast gives null when the current stage is of another class. The false then makes the
    // dialog unlock itself, so the name stays editable.
    auto* stage = App() ? ObjectCast<CGameStageCreateChar>(App()->GetCurStage()) : nullptr;
    if (!stage) return false;
    if (CGameSystemMiscClt::CheckChangeName(nullptr, name, true) != kNameAllowed) {
        RefuseName();
        return false;
    }
    if (!stage->SenderCreateRole(name)) return false;
    // Hidden and not removed, so the typed name is still there if the server refuses it.
    m_nameEntry->SetVisible(false);
    m_loadingText->SetVisible(true);
    return true;
}
