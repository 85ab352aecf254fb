#include "client/ui/framework/loading_mask.h"

#include "client/ui/framework/ui_constants.h"
#include "engine/pictures/sprite.h"
#include "engine/tree/layer.h"

using namespace engine;

namespace {

constexpr int kMaskTag = 99999999;  // and its z

}  // namespace

void AddLoadingAction(Node* scene) {
    if (!scene || HasLoadingAction(scene)) return;
    Layer& mask = *scene->Add(create<Layer>(), kMaskTag, kMaskTag);
    mask.SwallowTouches(kAheadOfMessages);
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
