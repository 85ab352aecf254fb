/*
 * Carries a font switch across a client restart. A request is only noted; the next tick covers the
 * scene, saves the choice and asks for the restart. The flags and the cover live outside this
 * object, so the Tick of a later one can see that the switch is over and remove the cover.
 */
#include "client/core/font_change.h"

#include <utility>

#include "client/core/fonts.h"
#include "client/core/plugins.h"
#include "client/data/file_names.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/sprite.h"
#include "engine/tree/scene.h"

using namespace engine;

qo_lib::QoEventDefine EVENT_CHANGE_FONT("EVENT_CHANGE_FONT", "w");

namespace {

constexpr int kSplash = 100;  // its z and its tag

Node* PutSplash() {
    auto& splash = RunningScene()->Put<ColorLayer>(At(0, 0).Z(kSplash).Tag(kSplash), kWhite);
    splash.Add(Sprite::FromFile(kLogoPicture), At(splash.Middle()));
    splash.SwallowTouches();
    return &splash;
}

}  // namespace

void CGameFontChange::setFontID(uint16_t id) {
    if (!GetFontInfo(id)) return;
    m_wanted = id;
    setChangeFont(true);
}

void CGameFontChange::Tick() {
    if (m_wanted) {
        setNode(PutSplash());
        // The wish is emptied before the restart is asked for, so one request starts one switch.
        startChangeFont(*std::exchange(m_wanted, std::nullopt));
    }
    if (GetChangeFont() && GetChangeOver()) {
        if (GetNode()) GetNode()->Remove();
        ForgetFontSwitch();
    }
}

// The launcher reads the choice again, and loads the new font's sheets.
void CGameFontChange::startChangeFont(uint16_t id) {
    // This must come before saveFontID, after which GetFontID gives the new font and the old sheet
    // could no longer be found.
    if (const SFontInfo* old = GetFontInfo(GetFontID())) UnloadSheet(old->plist);
    saveFontID(id);
    setAutoLogin(true);
    PluginsMgr()->ChangeFont();
}
