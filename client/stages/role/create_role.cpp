/*
 * Proposes a name at the start and at each tap on the random button while the dialog is unlocked,
 * and passes the typed name to the callback.
 */
#include "client/stages/role/create_role.h"

#include "client/systems/misc_client.h"
#include "engine/widgets/edit_box.h"

using namespace engine;

namespace {

enum WidgetTag { kName = 1, kRandom = 3, kOk = 4 };

}  // namespace

bool CGameCreateRole::init() {
    if (!LoadLayout("res/createname.ExportJson")) return false;
    ProposeName();
    OnTap(kRandom, [this] { ProposeName(); });
    OnTap(kOk, [this] { Submit(); });
    return HasAllWidgets();
}

void CGameCreateRole::ProposeName() {
    if (m_ready) Get<EditBox>(kName).Propose(GetRandomName());
}

void CGameCreateRole::Submit() {
    if (!m_ready || !m_onOk) return;
    // Locked before the call, so that a second tap can't send the name again.
    m_ready = false;
    if (!m_onOk(Get<EditBox>(kName).GetText())) Unlock();
}
