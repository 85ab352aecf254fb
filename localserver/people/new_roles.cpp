#include "localserver/people/new_roles.h"

#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "localserver/game/gifts.h"
#include "qo_lib/log.h"

namespace localserver {
namespace {

constexpr std::pair<const char*, Gift> kStartingValues[] = {
    {"money", Gift::kMoney},
    {"diamonds", Gift::kDiamonds},
    {"stamina", Gift::kStamina},
    {"skillPoints", Gift::kSkillPoints},
};
constexpr std::pair<const char*, Gift> kStartingSections[] = {{"heroes", Gift::kHero}, {"items", Gift::kItem}};

}  // namespace

bool NewRoles::Load() {
    return m_file.LoadFile("new_role.ini");
}

void NewRoles::Endow(CGameUser& user, int) const {
    user.data.level = 1;
    user.stamina.lastAddTime = user.skillPoints.lastAddTime = GetServerTime();
    user.guide.needFightShow = m_file["role"]["tutorialFight"];
    for (const auto& [key, gift] : kStartingValues) Give(user, gift, m_file["role"][key], 0);
    for (const auto& [title, gift] : kStartingSections) {
        const qo_lib::QoSection& section = m_file[title];
        for (const qo_lib::QoEntry* entry = section.FirstEntry(); entry; entry = section.NextEntry()) {
            const auto id = static_cast<uint32_t>(std::strtoul(entry->key.c_str(), nullptr, 10));
            if (!Give(user, gift, *entry, id)) qo_lib::qoLog().Error("new_role.ini [%s]: cannot give %u", title, id);
        }
    }
}

}  // namespace localserver
