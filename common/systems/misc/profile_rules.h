#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "common/protocol/misc.h"

class CGameUser;

// Which names and portraits a player can choose, and the price of skill points, as client and server both check them.
// The checks don't change the player.

enum EChangeNameError {
    kNameAllowed,
    kNameNoUser,
    kNameLacksDiamonds,
    kNameWrongLength,       // in bytes
    kNameTooFewCharacters,  // or none that can be seen
    kNameBanned,            // by the name filter, of which each side asks its own
};

EChangeNameError CheckNameForm(const std::string& name);
EChangeNameError CheckRename(const CGameUser* user, const std::string& name);  // the purse, then the form
std::string VisiblePart(std::string_view name);  // without blanks and the like; two names with the same one look alike
int RenamePrice(const CGameUser& user);          // in diamonds; the first is free

void SetUserName(CGameUser& user, const std::string& name);  // the player's heroes get the name too

// A special head that is still locked gives the index of its first condition that does not hold.
bool CheckChangeHead(CGameUser* user, uint32_t headId, EHeadKind kind, int* unmet = nullptr);

// The diamonds that fill the player's skill points. Nothing when the VIP level allows no more purchases today.
std::optional<int> SkillPointPrice(const CGameUser& user);
