/*
 * Finds out which picture files a fight can need and hands their names to m_pictures. The
 * constructor covers what belongs to no single fighter, and the Prepare methods add a fighter or
 * an encounter. Effects go from their name through a property list to their sheets, figures from
 * their avatar through an atlas to their picture. m_effects and m_figures remember what was looked
 * up, so preparing the same things again costs little.
 */
#include "client/scene/battle/fight_pictures.h"

#include <cstdlib>
#include <string_view>

#include "client/core/fonts.h"
#include "client/data/file_names.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/data/encounter_table.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "engine/pictures/property_list.h"
#include "engine/pictures/sheets.h"
#include "engine/services/files.h"
#include "qo_lib/expr.h"

using namespace engine;

CFightPictures::CFightPictures() {
    m_pictures.Read("res/font/hurt_number.png");
    m_pictures.Read("res/font/crit_number.png");
    m_pictures.Read(SheetTextureFile(GetFontPath() + "battle_scene.plist"));  // the words among the numbers
    // Any skill, and the script of a boss, may use any of these. There are only a few.
    for (const CEffectClass* effect : SkillSystem_Shared()->GetEffectClasses()) {
        // A value such as "color:red" names no effect file and is skipped. Shorter and empty texts
        // simply compare as different; PrepareEffect then ignores the empty ones.
        if (effect->graphEffect.compare(0, 6, "color:") != 0) PrepareEffect(effect->graphEffect);
        PrepareSummoned(effect->addAction);
        PrepareSummoned(effect->endAction);
        PrepareSummoned(effect->param);
        for (const ExprList& formulas : effect->selfTriggers) PrepareSummoned(formulas);
        for (const ExprList& formulas : effect->targetTriggers) PrepareSummoned(formulas);
    }
}

void CFightPictures::Prepare(const CGameNpc& npc) {
    if (npc.GetNpcInfo()) m_pictures.Read(FigureOf(*npc.GetNpcInfo()));
    for (const CSkillInstance* skill : npc.Skills().GetAllSkills()) {
        if (!skill) continue;
        const SReleaseParam& param = skill->GetSkillClass()->param;
        for (const SPhaseLook* look :
             {&param.startLook, &param.playLook, &param.launchLook, &param.launchLookPvP, &param.hitLook}) {
            PrepareEffect(look->effect);
        }
        PrepareEffect(param.sceneEffect);
        PrepareEffect(param.missile.effect);
        PrepareSummoned(param);
    }
}

void CFightPictures::Prepare(const SMeetEnemy& encounter) {
    for (const SMeetEnemy::SWave& wave : encounter.waves) {
        for (const SMeetEnemy::SEnemyInfo& enemy : wave.enemies) {
            if (const SNpc* npc = ResFindNpc(enemy.npcId)) m_pictures.ReadLater(FigureOf(*npc));
        }
    }
}

// A formula names them by their plain number, as in "AddBattleNpc(251,SkillLevel)".
void CFightPictures::PrepareSummoned(const ExprList& formulas) {
    constexpr std::string_view kCall = "AddBattleNpc(";
    for (const qo_lib::QoExpr* formula : formulas) {
        const std::string_view text = formula->GetText();
        for (size_t at = 0; (at = text.find(kCall, at)) != std::string_view::npos;) {
            at += kCall.size();
            // In the example "at" is 13 after the call's name, and atoi reads 251 and stops at the
            // comma. The search goes on from there, so one formula can name several creatures.
            if (const SNpc* npc = ResFindNpc(std::atoi(text.data() + at))) m_pictures.ReadLater(FigureOf(*npc));
        }
    }
}

void CFightPictures::PrepareSummoned(const SReleaseParam& param) {
    for (const ExprList& formulas : param.statements) PrepareSummoned(formulas);
}

// The file of its picture, which the atlas names. The name is remembered, so that the atlas isn't read again in the
// frame in which somebody is summoned.
const std::string& CFightPictures::FigureOf(const SNpc& npc) {
    // Creates an empty entry for a new avatar, and empty means "not looked up yet". References
    // into a std::map stay valid when others are added, so the result can be returned by
    // reference.
    std::string& picture = m_figures[npc.avatar];
    if (!picture.empty()) return picture;
    std::string skeleton;
    std::string atlas;
    GetNpcFileNames(npc.avatar, skeleton, atlas);
    return picture = SheetTextureFile(atlas);
}

void CFightPictures::PrepareEffect(const std::string& name) {
    // The test for an empty name must come first, since front() below needs a character. A name
    // that is already in the set has been prepared.
    if (name.empty() || !m_effects.insert(name).second) return;
    // A leading '@' isn't part of the file's name: "@fire" leads to "res/effect/fire.plist".
    const std::string file = "res/effect/" + name.substr(name.front() == '@' ? 1 : 0) + ".plist";
    PropertyList list(file);
    const Property sheets = list.Root()["properties"]["spritesheets"];
    if (!sheets) return;
    for (const Property& sheet : sheets.Items()) m_pictures.Read(SheetTextureFile(NameBeside(file, sheet.Text())));
}
