/*
 * Keeps the list of window registrations and leads calls from anywhere to the hub of the current
 * scene. Registrations enter the list when they are constructed and leave it when they are
 * destroyed; the dispatcher searches it when it has to create a window. The hub is looked up on
 * each call and never stored.
 */
#include "client/ui/framework/windows.h"
#include "client/core/base_scene.h"
#include "client/core/game_client.h"
#include "client/core/stage.h"
#include "client/ui/framework/window_dispatcher.h"

#include <algorithm>

namespace {

// Made on first use, since windows register while the program is loaded; it outlives them all for the same reason.
std::vector<const CWindowRegistration*>& Registrations() {
    static std::vector<const CWindowRegistration*> registrations;
    return registrations;
}

}  // namespace

CWindowDispatcher* Windows() {
    const CGameStage* stage = App() ? App()->GetCurStage() : nullptr;
    return stage && stage->GetScene() ? stage->GetScene()->GetWindows() : nullptr;
}

CGameBaseLayer* OpenWindow(EFUNC_TYPE id, EFUNC_TYPE back) {
    return Windows() ? Windows()->OpenFunction(id, back) : nullptr;
}

CGameBaseLayer* FindWindow(EFUNC_TYPE id) {
    return Windows() ? Windows()->GetFunction(id) : nullptr;
}

CWindowRegistration::CWindowRegistration(EFUNC_TYPE id_, int depth_, Factory make_)
    : id(id_), depth(depth_), make(make_) {
    // The newest goes to the front, where Find meets it first. When it is destroyed, an older one
    // with the same id counts again.
    Registrations().insert(Registrations().begin(), this);
}

CWindowRegistration::~CWindowRegistration() {
    Registrations().erase(std::find(Registrations().begin(), Registrations().end(), this));
}

const CWindowRegistration* CWindowRegistration::Find(EFUNC_TYPE id) {
    for (const CWindowRegistration* registration : Registrations()) {
        if (registration->id == id) return registration;
    }
    return nullptr;
}

std::vector<EFUNC_TYPE> CWindowRegistration::Ids() {
    std::vector<EFUNC_TYPE> ids;
    for (const CWindowRegistration* registration : Registrations()) ids.push_back(registration->id);
    // An id that is registered twice appears twice.
    std::sort(ids.begin(), ids.end());
    return ids;
}
