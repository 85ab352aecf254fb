/*
 * Puts the animated props of the city into its front and centre layouts. LoadMainEffect reads the
 * table and has Decorate handle each row: FindPlaceholder locates the node, and an armature takes
 * its place. The prop is then handed to the building of the row's function, if that layer has one.
 * Armature files are loaded just for this pass, and both layers must have their buildings by then.
 */
#include "client/scene/hub/decorations.h"

#include "client/core/game_client.h"
#include "client/scene/hub/city_layers.h"
#include "common/data/res_table.h"
#include "engine/widgets/widget.h"

using namespace engine;

namespace {

struct SMainEffect {
    uint32_t id = 0;
    ECityLayer layer = kFrontLayer;
    int tag = 0;        // of the placeholder
    int parentTag = 0;  // of the building that holds it; 0 for the layout's root
    std::string actionName;
    std::string armature;
    EFUNC_TYPE function = kFuncNone;  // the building with which it greys
};

const Column<SMainEffect> kColumns[] = {
    {"ID", &SMainEffect::id},
    {"layer", &SMainEffect::layer},
    {"tag", &SMainEffect::tag},
    {"partag", &SMainEffect::parentTag},
    {"actionName", &SMainEffect::actionName},
    {"armature", &SMainEffect::armature},
    {"funcTag", &SMainEffect::function},
};

using CGameResTableMainEffect = CColumnTable<SMainEffect, kColumns>;

// A finished layer finds its buildings by function id, while the row gives a layout tag, so
// GetRealTag translates it. A missing building or child gives null, and Decorate then skips the
// row.
Node* FindPlaceholder(CGameSceneLayer& layer, const SMainEffect& row) {
    if (row.parentTag == 0) return layer.Root().Child(row.tag);
    const CBuilding* building = layer.FindBuilding(GetRealTag(row.layer, row.parentTag));
    return building ? building->Body().Child(row.tag) : nullptr;
}

void Decorate(CGameSceneLayer& layer, const SMainEffect& row) {
    Node* placeholder = FindPlaceholder(layer, row);
    if (!placeholder) return;
    // Hidden rather than removed, because its placement and parent are still read below.
    placeholder->SetVisible(false);

    Placement place = placeholder->GetPlacement();
    place.anchor.reset();  // an armature stands on the origin of its bones
    CShaderArmature* decoration = placeholder->Parent()->Add(create<CShaderArmature>(row.armature), place);
    if (!decoration) return;
    decoration->Play(row.actionName);
    // This can be another building than the one that holds the placeholder, since funcTag and
    // partag are separate columns.
    if (CBuilding* building = layer.FindBuilding(row.function)) building->SetDecoration(decoration);
}

}  // namespace

void CShaderArmature::setGray() {
    SetGrey(true);
    Pause();
}

void CShaderArmature::clearGray() {
    SetGrey(false);
    Resume();
}

void LoadMainEffect(CGameSceneLayer& front, CGameSceneLayer& center) {
    CGameResTableMainEffect table;
    if (!LoadTableFile(table, "mainEffect.csv", ETexts::kNone, "mainEffect.csv error")) return;

    const qo_lib::QoSection& files = App()->Config().game["maineffect"];
    // The files must be loaded before the first Decorate, which creates armatures by name.
    // NextEntry takes no position, so the section itself remembers it; don't nest two walks over
    // it.
    for (const auto* file = files.FirstEntry(); file; file = files.NextEntry()) LoadArmatureFile(file->value);
    for (const SMainEffect* row : table.Rows()) {
        if (row->layer == kFrontLayer) Decorate(front, *row);
        if (row->layer == kCenterLayer) Decorate(center, *row);
    }
    // The props hold what they need, so everything is released with the city.
    for (const auto* file = files.FirstEntry(); file; file = files.NextEntry()) UnloadArmatureFile(file->value);
}
