/*
 * Lays a layer with a turning sign over a scene and finds it again by its tag, so no caller has to
 * keep a pointer.
 */
#include "client/ui/framework/loading_mask.h"

#include "client/ui/framework/ui_constants.h"
#include "engine/pictures/sprite.h"
#include "engine/text/label.h"
#include "engine/tree/layer.h"

using namespace engine;

namespace {

constexpr int kMaskTag = 99999999;  // and its z

}  // namespace

void AddLoadingAction(Node* scene, std::string_view caption) {
    // A second call changes nothing, not even the caption.
    if (!scene || HasLoadingAction(scene)) return;
    Layer& mask = *scene->Add(create<Layer>(), kMaskTag, kMaskTag);
    if (!caption.empty()) {
        mask.Add(create<ColorLayer>(kBlack.WithOpacity(180)));
        mask.Put<Label>(At(mask.Middle() - Vec2{0, 80}).Anchor(kTop), std::string(caption), TextStyle(32));
    }
    mask.SwallowTouches(kAheadOfMessages);
    // Without the picture the mask still takes the touches.
    if (Sprite* sign = mask.Add(Sprite::FromFile("res/loading.png"), At(mask.Middle()).Scale(2))) {
        sign->Run(act::Forever(act::RotateBy(1, 360)));
    }
}

void CloseLoadingAction(Node* scene) {
    if (scene) scene->RemoveChild(kMaskTag);
}

bool HasLoadingAction(const Node* scene) {
    return scene && scene->Child(kMaskTag);
}
