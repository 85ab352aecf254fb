/*
 * Keeps a table of the camp war's panels, filled by registration objects, and opens, finds and
 * closes them as tagged children of the map window. News runs through that table: a closed panel
 * opens if the news is the one it was registered for, and an open panel is told of it. Without the
 * map window nothing is found and nothing opens.
 */
#include "client/ui/camp_war/panel.h"

#include <map>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/ui/framework/windows.h"
#include "common/model/creature/creature_events.h"

namespace {

constexpr int kFirstTag = 179000;
constexpr int kInFront = 200;

struct SPanelKind {
    int opensOn;
    CCampPanelRegistration::Factory factory;
};

// The map is a static inside a function, so it exists as soon as a registration in another source
// file asks for it, whatever order static objects are built in.
std::map<ECampPanel, SPanelKind>& Kinds() {
    static std::map<ECampPanel, SPanelKind> kinds;
    return kinds;
}

// Any panel may open or close others, so each is searched for again.
void PassOn(int news, int cityId) {
    if (!CampWarSystem()) return;
    for (const auto& [id, kind] : Kinds()) {
        // A panel opened here gets its news from OpenCampPanel, so it must not be told again
        // below.
        if (kind.opensOn == news && !FindCampPanel(id)) {
            OpenCampPanel(id);
        } else if (CCampPanel* panel = FindCampPanel(id)) {
            panel->OnNews(static_cast<ECampWarNews>(news), cityId);
        }
    }
}

const RegisterReactions reactions("camp war panels", [](CReactions& on) {
    on.Event(CEV_CAMP_WAR, PassOn);
    for (qo_lib::QoEventDefine* event : {&EV_CreMoneyChanged, &EV_CreDiamondChanged, &CEV_USER_UPDATED}) {
        on.Event(*event, [] { PassOn(kCampNewsPurse, 0); });
    }
});

}  // namespace

CCampPanelRegistration::CCampPanelRegistration(ECampPanel id, int opensOn, Factory factory) : m_id(id) {
    Kinds()[id] = {opensOn, factory};
}

CCampPanelRegistration::~CCampPanelRegistration() {
    Kinds().erase(m_id);
}

CCampPanel* FindCampPanel(ECampPanel id) {
    const CGameBaseLayer* map = FindWindow(kFuncCampWar);
    // The tag tells the kinds apart: kCampPanelCure is 3, so its panel has tag 179003.
    return map ? map->Child<CCampPanel>(kFirstTag + id) : nullptr;
}

CCampPanel* OpenCampPanel(ECampPanel id) {
    if (CCampPanel* open = FindCampPanel(id)) return open;
    CGameBaseLayer* map = FindWindow(kFuncCampWar);
    const auto kind = Kinds().find(id);
    if (!map || kind == Kinds().end()) return nullptr;
    CCampPanel* panel = map->Add(kind->second.factory(), kInFront, kFirstTag + id);
    const int news = kind->second.opensOn;
    if (panel)
        panel->OnNews(news == CCampPanelRegistration::kNoNews ? kCampNewsMap : static_cast<ECampWarNews>(news), 0);
    // OnNews can close panels, this one too, so the answer is looked up again instead of returning
    // the earlier pointer.
    return FindCampPanel(id);
}

void CloseCampPanel(ECampPanel id) {
    if (CCampPanel* panel = FindCampPanel(id)) panel->CloseUI();
}
