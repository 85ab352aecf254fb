#include "client/scene/battle/fight_pictures.h"

#include "client/data/file_names.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/data/encounter_table.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "engine/pictures/property_list.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/textures.h"
#include "engine/services/files.h"

using namespace engine;

CFightPictures::CFightPictures() {
    PreparePicture("res/font/hurt_number.png");
    PreparePicture("res/font/crit_number.png");
    // Any skill may bring any of these, and there are few.
    for (const CEffectClass* effect : SkillSystem_Shared()->GetEffectClasses()) {
        if (effect->graphEffect.compare(0, 6, "color:") != 0) PrepareEffect(effect->graphEffect);
    }
}

void CFightPictures::Prepare(const CGameNpc& npc) {
    for (const CSkillInstance* skill : npc.Skills().GetAllSkills()) {
        if (!skill) continue;
        const SReleaseParam& param = skill->GetSkillClass()->param;
        for (const SPhaseLook* look : {&param.startLook, &param.playLook, &param.launchLook, &param.hitLook}) {
            PrepareEffect(look->effect);
        }
        PrepareEffect(param.sceneEffect);
        PrepareEffect(param.missile.effect);
    }
}

void CFightPictures::Prepare(const SMeetEnemy& encounter) {
    for (const SMeetEnemy::SWave& wave : encounter.waves) {
        for (const SMeetEnemy::SEnemyInfo& enemy : wave.enemies) {
            const SNpc* info = ResFindNpc(enemy.npcId);
            if (!info || !m_names.insert(info->avatar).second) continue;
            std::string skeleton;
            std::string atlas;
            GetNpcFileNames(info->avatar, skeleton, atlas);
            PreparePicture(SheetTextureFile(atlas));
        }
    }
}

void CFightPictures::PrepareEffect(const std::string& name) {
    if (name.empty() || !m_names.insert(name).second) return;
    const std::string file = "res/effect/" + name.substr(name.front() == '@' ? 1 : 0) + ".plist";
    PropertyList list(file);
    const Property sheets = list.Root()["properties"]["spritesheets"];
    if (!sheets) return;
    for (const Property& sheet : sheets.Items()) PreparePicture(SheetTextureFile(NameBeside(file, sheet.Text())));
}

void CFightPictures::PreparePicture(const std::string& file) {
    LoadTextureInBackground(file, [file, wanted = std::weak_ptr(m_kept)](Texture* texture) {
        if (const auto kept = wanted.lock()) kept->textures.emplace_back(texture);
        ReleaseTexture(file);
    });
}
