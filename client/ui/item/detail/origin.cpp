/*
 * Switches one panel between recipes and sources as the player moves along a trail of items.
 * Tapping a material makes the trail longer, while the breadcrumb and the back button cut it
 * short; all of them go through LookUp, which changes the panel first and the trail after it. If
 * no panel can be made for an item, both stay as they were.
 */
#include "client/ui/item/detail/origin.h"

#include <utility>

#include "client/ui/item/detail/breadcrumb.h"
#include "client/ui/item/detail/source_panel.h"
#include "client/ui/item/detail/synthesis_panel.h"
#include "common/systems/item/item_system.h"

using namespace engine;

namespace {

constexpr float kGap = 8;
constexpr float kBelowCloseButton = 46;

bool CanBeMade(uint32_t itemId) {
    return ItemSystem_Shared() && ItemSystem_Shared()->GetItemSynthesis(itemId);
}

}  // namespace

Ref<CItemOrigin> CItemOrigin::Create(std::vector<uint32_t> trail, std::function<void()> onLeave) {
    const Ref<CItemOrigin> origin = create<CItemOrigin>();
    origin->m_onLeave = std::move(onLeave);
    // An unknown item fails here, before the trail or the size is set.
    if (trail.empty() || !origin->ShowPanel(trail.back())) return nullptr;

    Size size = origin->m_panel->GetSize();
    // Materials can be looked up from a recipe alone, so the trail can't grow if the first item
    // has none, and no room is kept for it. HasRecipe relies on this: it speaks of the first item,
    // not of the one on show.
    if (CanBeMade(trail.front())) {
        const float height = size.height - kBelowCloseButton;
        origin->m_breadcrumb = &origin->Put<CGameEquipNav>(At(size.width + kGap, height), height);
        size.width += kGap + CGameEquipNav::kWidth;
    }
    origin->SetSize(size);
    origin->ShowTrail(std::move(trail));
    return origin;
}

bool CItemOrigin::LookUp(std::vector<uint32_t> trail) {
    if (!ShowPanel(trail.back())) return false;
    ShowTrail(std::move(trail));
    return true;
}

// Prefers the recipe and falls back to the sources. The old panel is removed only after the new
// one exists, so a failure leaves it in place.
bool CItemOrigin::ShowPanel(uint32_t itemId) {
    const Ref<CGameEquipSyn> recipe = CGameEquipSyn::Create(itemId, [this](uint32_t materialId) {
        std::vector<uint32_t> further = m_trail;
        further.push_back(materialId);
        LookUp(std::move(further));
    });
    Ref<Node> panel = recipe;
    if (!panel) panel = CGameSource::Create(itemId, [this] { GoBack(); });
    if (!panel) return false;

    if (m_panel) m_panel->Remove();
    m_recipe = recipe.Get();
    m_panel = Add(panel, At(0, 0).Anchor(kBottomLeft));
    return true;
}

void CItemOrigin::ShowTrail(std::vector<uint32_t> trail) {
    m_trail = std::move(trail);
    if (!m_breadcrumb) return;
    // The tapped entry becomes the last: index 1 in a trail of four keeps the first two items.
    m_breadcrumb->Show(m_trail, [this](size_t entry) { LookUp({m_trail.begin(), m_trail.begin() + entry + 1}); });
}

void CItemOrigin::GoBack() {
    if (m_trail.size() < 2) return m_onLeave();
    LookUp({m_trail.begin(), m_trail.end() - 1});
}

Vec2 CItemOrigin::Corner() const {
    return m_panel->Box().At(kTopRight) - Vec2{14, 14};
}

void CItemOrigin::UpDateUI() {
    if (m_recipe) m_recipe->UpDateUI();
}

void CItemOrigin::OnSynthesis(uint32_t itemId) {
    UpDateUI();
    // The effect belongs to the item on show; another item's crafting only updates the numbers.
    if (m_recipe && m_trail.back() == itemId) m_recipe->runSynthesisAction();
}
