/*
 * Builds the scrolling city and turns touches into scrolling or into opening a building. AddLayers
 * puts three layers into a parallax node and collects the buildings in m_places, the list that hit
 * tests, refreshes and ticks walk through. A touch lights the building under it, a drag lets it
 * go, and a release over the lit building opens its function. Scrolling sets only the parallax
 * node's x, which SetParNodePos keeps in range.
 */
#include "client/scene/hub/main_city.h"

#include <algorithm>
#include <cmath>

#include "client/core/game_client.h"
#include "client/core/screen_fit.h"
#include "client/scene/hub/city_layers.h"
#include "client/scene/hub/decorations.h"
#include "client/scene/hub/play_scene.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/ui_constants.h"
#include "common/data/columns.h"
#include "common/expr/interface_state.h"
#include "engine/pictures/sprite.h"
#include "engine/tree/parallax.h"
#include "engine/widgets/widget.h"
#include "qo_lib/log.h"

using namespace engine;

namespace {

constexpr float kTickSeconds = 0.2f;  // well below a second, so that a countdown skips none

// One axis is enough, so a vertical move also counts as a drag although the city scrolls only
// sideways.
bool IsDrag(const Touch& touch) {
    return std::abs(touch.Way().x) > MOVEDISTANCE || std::abs(touch.Way().y) > MOVEDISTANCE;
}

}  // namespace

// The order matters. LoadLightPos fills the places that AddLayers has collected, and SetParNodePos
// needs the parallax node and the front layer. The light comes before the listener, because LetGo
// uses it without a check.
bool CGameMainCity::init() {
    m_light = Sprite::FromFrame("main_buildlight.png");
    if (!m_light || !AddLayers()) return false;
    m_light->SetScale(g_scale);
    LoadLightPos();
    SetParNodePos(StartOfView());
    addListener();
    Every(kTickSeconds, &CGameMainCity::TickBuildings);
    return true;
}

// The settings contain the left edge for the widest screen. A narrower one shows the middle of the same view, so that
// the buildings at its edges aren't hidden by the icons.
float CGameMainCity::StartOfView() const {
    constexpr float kWidest = 1136 * 768 / 640.f;
    // A positive setting becomes 0, which starts the view at the city's left end without any
    // centring.
    const float offset = std::min(0, static_cast<int>(App()->Config().game["mainscene"]["offset"]));
    // With an offset of -200, a scale of 1 and a width of 1024, half of the missing 339.2 is
    // 169.6, so the view starts at -369.6. SetParNodePos still limits the result.
    return offset == 0 ? 0 : offset * g_scale - (kWidest * g_scale - Width()) / 2;
}

bool CGameMainCity::AddLayers() {
    const Ref<CGameFrontLayer> front = create<CGameFrontLayer>();
    const Ref<CGameCenterLayer> center = create<CGameCenterLayer>();
    const Ref<CGameBackLayer> back = create<CGameBackLayer>();
    if (!front || !center || !back) return false;
    LoadMainEffect(*front, *center);
    for (CBuilding& building : front->Buildings()) m_places.push_back({&building, {}});
    for (CBuilding& building : center->Buildings()) m_places.push_back({&building, {}});

    const float way = front->Width() - Width();
    // If the front is no wider than the screen, there is no way to divide by. The factors then
    // stay 0.
    if (way > 0) {
        m_centerFactor = (center->Width() - Width()) / way;
        m_backFactor = (back->Width() - Width()) / way;
    }
    // The front stands on the screen's bottom, and the others hang from its top.
    m_parallax = &Put<Parallax>(At(0, 0));
    m_front = m_parallax->AddLayer(front, 3, {way > 0 ? 1.0f : 0.0f, 0});
    // The offset lifts the layer until its top meets the screen's top. With a screen height of
    // 640, a layer height of 500 and a scale of 1, it is 140.
    m_parallax->AddLayer(center, 2, {m_centerFactor, 0}, {0, Height() - center->Height() * g_scale});
    m_parallax->AddLayer(back, 1, {m_backFactor, 0}, {0, Height() - back->Height() * g_scale});
    for (const Ref<Node>& layer : m_parallax->Children()) layer->SetScale(g_scale);
    return true;
}

// Entries belong to buildings by position only: "10,20|30,40" gives the first place 10,20 and the
// second 30,40. The front's buildings come first, so a building added there shifts the entries of
// all later ones.
void CGameMainCity::LoadLightPos() {
    size_t count = 0;
    for (const std::string& entry : SplitList<std::string>(App()->Config().game["buildPos"]["pos"].value, "|")) {
        const std::vector<float> numbers = SplitList<float>(entry, ",");
        // A broken entry ends the reading. The offsets before it are kept, and the remaining
        // places keep zero.
        if (numbers.size() < 2) {
            qo_lib::qoLog().Error("buildPos error");
            break;
        }
        // Surplus entries are ignored but still counted, so that the check below notices them too.
        if (count < m_places.size()) m_places[count].lightOffset = {numbers[0], numbers[1]};
        ++count;
    }
    if (count != m_places.size()) qo_lib::qoLog().Info("bulid pos count error");
}

// Brings the buildings up to date with the player's state, since events that came while no city
// was shown have not reached them.
void CGameMainCity::onEnter() {
    Layer::onEnter();
    RefreshBuliding();
}

void CGameMainCity::addListener() {
    TouchListener& listener = ListenToTouches();
    listener.swallows = true;
    // Returning true claims the touch even where no building is hit, so the city can also be
    // dragged by its empty ground.
    listener.began = [this](Touch& touch) {
        NoteClick();
        Press(touch.point);
        return true;
    };
    listener.moved = [this](Touch& touch) {
        NoteClick();
        // Nothing presses again during the same touch, so a finger that drags and comes back opens
        // nothing.
        if (IsDrag(touch)) LetGo();
        SetParNodePos(GetParNodePos() + touch.Step().x);
    };
    listener.ended = [this](Touch& touch) {
        NoteClick();
        // Copied first, because LetGo clears m_pressed. The second hit test means that the finger
        // must still be on the building when it lifts.
        const CBuilding* pressed = m_pressed;
        LetGo();
        if (pressed && GetUser() && pressed->IsHit(touch.point, *GetUser())) OpenBuildFunc(pressed->Row().id);
    };
    listener.cancelled = [this](Touch&) { LetGo(); };
}

void CGameMainCity::Press(Vec2 point) {
    LetGo();
    if (!GetUser()) return;
    // The first hit wins. As the front's places come first, a front building takes the touch from
    // a centre one behind it.
    for (const SPlace& place : m_places) {
        if (!place.building->IsHit(point, *GetUser())) continue;
        m_pressed = place.building;
        const Widget& body = m_pressed->Body();
        // The light becomes a sibling of the building's body, so it scrolls with the right layer.
        body.Parent()->Add(m_light, At(body.Position() + place.lightOffset));
        return;
    }
}

// Called also when nothing is pressed. m_light holds a reference, so the sprite outlives its
// removal and Press can add it again.
void CGameMainCity::LetGo() {
    m_pressed = nullptr;
    m_light->Remove();
}

void CGameMainCity::SetParNodePos(float x) {
    const float rightEnd = Width() - m_front->Box().width;
    // For a screen 1000 wide and a front 1800 wide, x stays between -800 and 0: -900 becomes -800,
    // and 50 becomes 0. The limit of 0 is applied last, so a front narrower than the screen stays
    // at 0.
    m_parallax->SetX(std::min(0.0f, std::max(rightEnd, x)));
}

float CGameMainCity::GetParNodePos() const {
    return m_parallax->Position().x;
}

void CGameMainCity::RefreshBuliding() {
    if (!GetUser()) return;
    for (const SPlace& place : m_places) place.building->Refresh(*GetUser());
}

void CGameMainCity::RefreshBuliding(EFUNC_TYPE id) {
    if (CBuilding* building = GetUser() ? BuildingOf(id) : nullptr) building->Refresh(*GetUser());
}

void CGameMainCity::TickBuildings(float) {
    if (!GetUser()) return;
    for (const SPlace& place : m_places) place.building->Tick(*GetUser());
}

void CGameMainCity::OpenBuildFunc(EFUNC_TYPE id) {
    if (id == kFuncEmptyBuilding || BuildingOf(id)) Enter(id);  // the empty one says that there is nothing yet
}

CBuilding* CGameMainCity::BuildingOf(EFUNC_TYPE id) const {
    for (const SPlace& place : m_places) {
        if (place.building->Row().id == id) return place.building;
    }
    return nullptr;
}

Node* CGameMainCity::FindBuilding(EFUNC_TYPE id) const {
    const CBuilding* building = BuildingOf(id);
    return building ? &building->Body() : nullptr;
}

void CGameMainCity::CreateShowCreature() {
    m_front->CreateShowCreature();
}

void CGameMainCity::runManComeAction(bool animated) {
    BuildingOf(kFuncMerchant)->SetPresent(true, animated);
}

void CGameMainCity::runManLeaveAction(bool animated) {
    BuildingOf(kFuncMerchant)->SetPresent(false, animated);
}

CGameMainCity* MainCity() {
    const CGamePlayScene* scene = HubScene();
    return scene ? scene->GetCity() : nullptr;
}
