#pragma once

#include "engine/tree/layer.h"

namespace engine {

// The root of everything on the screen.
class Scene : public Layer {};

// Makes the scene the running one at the start of the next frame. So the scene can be filled first, and any callback
// may ask for it. The outgoing scene exists until then, but only its onExit is still called.
void ShowScene(Ref<Scene> scene);
Scene* RunningScene();  // the scene that ShowScene was last called with; null before the first

// A node that is drawn above every scene and stays when scenes change. Null removes it.
void SetNotificationNode(Ref<Node> node);
Node* NotificationNode();

}  // namespace engine
