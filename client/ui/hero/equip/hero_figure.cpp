/*
 * Plays a hero's animations so that each move runs back into the looping idle, with a flag that
 * keeps further taps from cutting a random move short.
 */
#include "client/ui/hero/equip/hero_figure.h"

#include <iterator>
#include <string_view>

#include "client/core/game_client.h"
#include "client/data/file_names.h"
#include "qo_lib/util.h"

using namespace engine;

namespace {

constexpr const char* kMoves[] = {"move", "attack", "magic1", "magic2", "skill_a", "win"};

}  // namespace

Ref<CGameRoleNpc> CGameRoleNpc::Create(const std::string& avatar) {
    constexpr float kFadeSeconds = 0.2f;
    std::string skeleton;
    std::string atlas;
    GetNpcFileNames(avatar, skeleton, atlas);
    const Ref<CGameRoleNpc> figure = create<CGameRoleNpc>(skeleton, atlas);
    if (!figure) return nullptr;
    const float scale = App() ? App()->Config().game["display"]["roleScale"] : 1.f;
    figure->SetScale({-scale, scale});  // the rigs look to the left
    figure->SetMix(kFadeSeconds);
    figure->Play("idle", true);
    return figure;
}

void CGameRoleNpc::Act() {
    constexpr float kSecondsOfAMove = 1.5f;
    if (m_isActing) return;
    m_isActing = true;
    const std::string_view move = kMoves[qo_lib::qoRandom(static_cast<int>(std::size(kMoves)), 0)];
    Play(move);
    // The two skill animations belong together: skill_b is queued before idle, so both play as one
    // move.
    if (move == "skill_a") Queue("skill_b");
    Queue("idle", true);
    // The flag falls after 1.5 seconds, whatever the length of the move.
    Once(kSecondsOfAMove, &CGameRoleNpc::BeIdle);
}

// Neither tests nor sets the flag, so it interrupts a running move, and taps stay blocked until
// that move's timer ends.
void CGameRoleNpc::Cheer() {
    Play("win");
    Queue("idle", true);
}

void CGameRoleNpc::BeIdle(float) {
    m_isActing = false;
}
