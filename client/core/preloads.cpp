/*
 * Loads the shared resources that the client configuration lists, and drops them again. Separately
 * it holds the hub's pictures and the names of a battle's animation files.
 */
#include "client/core/preloads.h"

#include "client/core/client_config.h"
#include "engine/figures/armature.h"
#include "engine/pictures/animations.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/textures.h"

void CPreloads::LoadAllPlistRes() const {
    for (const std::string& file : ListedKeys(m_config, "plistRes")) engine::LoadSheet(file);
}

void CPreloads::LoadCommonPlist() const {
    for (const std::string& file : ListedKeys(m_config, "plist")) engine::LoadSheet(file);
}

void CPreloads::LoadHeroRes() const {
    for (const std::string& file : ListedKeys(m_config, "BonesAction")) engine::LoadArmatureFile(file);
}

void CPreloads::RemoveAllRes() const {
    engine::UnloadAnimations();
    engine::UnloadSheets();
    engine::ForgetTextures();
    engine::UnloadArmatures();
}

void CPreloads::ReadHub(void (*list)(CPicturesAhead& pictures)) {
    // While a set is held, "list" isn't even called. Only after ForgetHub does a call read the
    // pictures anew.
    if (m_hub) return;
    m_hub = std::make_unique<CPicturesAhead>();
    list(*m_hub);
}

void CPreloads::addEfectPlist(const std::string& file) {
    // This only notes the name, once however often it is added; loading is up to others.
    if (!file.empty()) m_effects.insert(file);
}

void CPreloads::removeAllEfectPlist() {
    for (const std::string& file : m_effects) engine::UnloadAnimationFile(file);
    m_effects.clear();
}
