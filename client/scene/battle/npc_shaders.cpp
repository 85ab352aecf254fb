/*
 * Keeps the shader requests of one figure and puts the newest one that could be built on it. Each
 * Add or Remove changes the list and then runs Apply, which chooses again from the whole list, so
 * an older look comes back when a newer one is removed. SetTime works apart from that and gives
 * the current time to the materials whose script entry says that they move.
 */
#include "client/scene/battle/npc_shaders.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "client/core/game_client.h"
#include "client/scene/battle/display_npc.h"
#include "engine/tree/clock.h"
#include "qo_lib/log.h"
#include "qo_lib/lua.h"

using namespace engine;

namespace {

constexpr char kUniforms[] =
    "uniform vec4 YY_SinTime;\nuniform int _iPram;\nuniform float fPram;\nuniform float _fPram;\n\n";

// Gives null when the script call fails, when it names no file or when the file gives no material.
// Add stores the request even then, so that a later Remove has its own entry to take away.
Ref<Material> BuildShader(const SNpcShader& shader, bool& usesTime) {
    const char* file = nullptr;
    int moves = 0;
    if (const char* error = ClientScript()->Call("GetNpcSharderInfo", "i:si", shader.type, &file, &moves)) {
        qo_lib::qoLog().Error("GetNpcSharderInfo error : %s", error);
        return nullptr;
    }
    usesTime = moves != 0;
    const Ref<Material> material = file ? Material::FromFile(file, kUniforms) : nullptr;
    if (!material) return nullptr;
    material->Set("_iPram", static_cast<int>(shader.value));
    material->Set("fPram", shader.first);
    material->Set("_fPram", shader.second);
    return material;
}

}  // namespace

void CNpcShaders::Add(const SNpcShader& shader) {
    // The flag starts as false because BuildShader doesn't touch it when the script call fails.
    SRequest request{shader, nullptr, false};
    request.material = BuildShader(shader, request.usesTime);
    m_requests.push_back(request);
    Apply();
}

void CNpcShaders::Remove(const SNpcShader& shader) {
    const auto isEqual = [&shader](const SRequest& request) {
        const SNpcShader& one = request.shader;
        return one.type == shader.type && one.value == shader.value && one.first == shader.first &&
               one.second == shader.second;
    };
    const auto found = std::find_if(m_requests.begin(), m_requests.end(), isEqual);
    if (found != m_requests.end()) m_requests.erase(found);
    Apply();
}

// A shader that can't be built leaves the look unchanged.
void CNpcShaders::Apply() {
    // The search runs from the back and skips requests without a material. With A, B and a failed
    // C in the list, B is shown, and A once B is removed.
    const auto seen = std::find_if(m_requests.rbegin(), m_requests.rend(),
                                   [](const SRequest& request) { return static_cast<bool>(request.material); });
    m_figure.SetMaterial(seen == m_requests.rend() ? nullptr : seen->material);
}

void CNpcShaders::SetTime() {
    for (const SRequest& request : m_requests) {
        if (!request.material || !request.usesTime) continue;
        // The time is counted in frames, so all materials get the same value within one frame. The
        // four waves below each swing twice as fast as the one before.
        const auto time = static_cast<float>(FrameCount()) * FrameInterval();
        request.material->Set("YY_SinTime",
                              {std::sin(2 * time), std::sin(4 * time), std::sin(8 * time), std::sin(16 * time)});
    }
}
