#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/figures/armature.h"

// What draws the eye to a thing.

// The dot that says "something can be done here", at the node's top right corner: SetRedDot(mailButton, unread > 0).
void SetRedDot(engine::Node& node, bool on, float inset = 0);
bool HasRedDot(const engine::Node& node);

// Where the guide points in a step whose place only its window knows, such as the next stage on the map. In world
// coordinates. While it is empty the step waits, for example until a hero can cast an ultimate.
extern std::optional<engine::Vec2> g_guideEffectPos;

constexpr const char* kShiningFrame = "res/texiao/kuangtexiao.ExportJson";  // "Animation3" runs around a square of 92

// A looping effect. Its file is loaded whenever it is needed, so it doesn't matter who has unloaded it. Returns null
// and adds nothing for an unknown effect.
engine::Armature* AddEffect(engine::Node& parent, const std::string& file, std::string_view movement,
                            const engine::Placement& placement);
engine::Armature* AddTeXiao(engine::Node& parent, uint32_t id);  // a row of texiao.csv, in the parent's middle
