/*
 * Creates the stages by name, owns them and moves between them. A stage is listed only after its
 * Init has succeeded, gets EnterStage and LeaveStage as it becomes current and stops being so, and
 * gets Exit just before it is destroyed.
 */
#include "client/core/stage_list.h"

#include <algorithm>

#include "client/core/stage.h"
#include "common/world/game_object.h"

using qo_lib::QoObject;

namespace {

constexpr struct StageKind {
    std::string_view name;
    const char* className;
} kStages[] = {
    {kStartStage, "CGameStageStart"},
    {kRoleStage, "CGameStageCreateChar"},
    {kGameStage, "CGameStageGame"},
};

std::unique_ptr<CGameStage> MakeStage(std::string_view name) {
    for (const StageKind& kind : kStages) {
        if (kind.name != name) continue;
        return std::unique_ptr<CGameStage>(ObjectCast<CGameStage>(QoObject::CreateObject(kind.className).release()));
    }
    return nullptr;
}

}  // namespace

CStageList::CStageList() = default;

CStageList::~CStageList() = default;

bool CStageList::CreateStage(std::string_view name, const qo_lib::QoIni& config) {
    std::unique_ptr<CGameStage> stage = MakeStage(name);
    // A stage whose Init fails is destroyed here without Exit and never enters the list.
    if (!stage || !stage->Init(config)) return false;
    m_stages.push_back(std::move(stage));
    return true;
}

bool CStageList::InitStage(const qo_lib::QoIni& config) {
    // Stops at the first failure; the stages created before it stay listed until they are
    // destroyed.
    return std::all_of(std::begin(kStages), std::end(kStages),
                       [&](const StageKind& kind) { return CreateStage(kind.name, config); });
}

void CStageList::DestroyStage(std::string_view name) {
    CGameStage* stage = FindStage(name);
    if (!stage) return;
    if (stage == m_current) {
        // A current stage is left before its Exit, and by then GetCurStage returns null.
        stage->LeaveStage();
        m_current = nullptr;
    }
    stage->Exit();
    const auto place =
        std::find_if(m_stages.begin(), m_stages.end(), [=](const auto& listed) { return listed.get() == stage; });
    const std::unique_ptr<CGameStage> ending = std::move(*place);  // its destructor finds the list in order
    m_stages.erase(place);
}

void CStageList::DestroyAll() {
    while (!m_stages.empty()) DestroyStage(m_stages.back()->GetName());
}

CGameStage* CStageList::FindStage(std::string_view name) const {
    for (const auto& stage : m_stages) {
        if (name == stage->GetName()) return stage.get();
    }
    return nullptr;
}

bool CStageList::IsIn(std::string_view name) const {
    return m_current && name == m_current->GetName();
}

bool CStageList::SetCurStage(std::string_view name) {
    CGameStage* next = FindStage(name);
    if (!next || next == m_current) return false;
    // During LeaveStage the old stage still counts as current; during EnterStage the new one
    // already does, so handlers that ask IsCurrent work there.
    if (m_current) m_current->LeaveStage();
    m_current = next;
    next->EnterStage();
    return true;
}
