#pragma once

#include "engine/tree/layer.h"

namespace engine {

// The root of what is on the screen.
class Scene : public Layer {};

// Makes the scene the running one at the start of the next frame, so that it can be filled first and any callback
// may ask for it. The outgoing scene lives until then, but gets no callback any more other than onExit.
void ShowScene(Ref<Scene> scene);
Scene* RunningScene();  // the one that ShowScene asked for last; null before the first

// A node that is drawn above every scene and runs on through all of them; null takes it away.
void SetNotificationNode(Ref<Node> node);
Node* NotificationNode();

}  // namespace engine
