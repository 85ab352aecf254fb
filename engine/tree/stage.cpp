/*
 * Keeps the current scene, the one that is to replace it and the notification node. Show() only
 * records the new scene and takes the running mark from the old one; SwapInPending() later calls
 * the exit hooks of the old and the enter hooks of the new. Hooks may ask for other scenes or
 * nodes, so members are checked again after them. Listeners are gathered from front to back.
 */
#include "engine/tree/stage.h"

#include "engine/base/lasting.h"
#include "engine/input/touch_dispatcher.h"
#include "engine/tree/ears.h"
#include "engine/tree/reprieve.h"
#include "qo_lib/log.h"

namespace engine {

Stage& Stage::Get() {
    return Lasting<Stage>();
}

bool Stage::IsRoot(const Node& node) {
    const Stage& stage = Get();
    return stage.m_scene.Get() == &node || stage.m_pending.Get() == &node || stage.m_notification == &node;
}

// The marks must come first, because CallExitHooks passes over a node that is still marked as
// running.
void Stage::TakeOff(Node& tree) {
    tree.MarkRunning(false);
    TouchDispatcher::Get().EndClaimsOffScene();
    tree.CallExitHooks();
}

void Stage::Show(Ref<Scene> scene) {
    if (!scene || scene->Parent() || m_notification == scene.Get()) {
        return qo_lib::qoLog().Error("only a scene that has no other place can be shown");
    }
    if (scene == NewestScene()) return;

    const Ref<Scene> passedOver = std::exchange(m_pending, std::move(scene));
    // Timers and actions stop with the mark, while the exit hooks wait for EndScene().
    if (m_scene) m_scene->MarkRunning(false);
    TouchDispatcher::Get().EndClaimsOffScene();
    // A scene passed over before its turn is stopped here. The current one is left to EndScene().
    if (passedOver && passedOver != m_scene) {
        passedOver->StopAllBelow();
        if (Reprieve::IsInForce()) Reprieve::Grant(passedOver);
    }
}

void Stage::EndScene() {
    if (!m_scene) return;
    const Reprieve reprieve;
    TakeOff(*m_scene);
    const Ref<Scene> ended = std::exchange(m_scene, nullptr);
    // A scene that is also pending will be shown again, so its timers and actions are kept.
    if (ended != m_pending) ended->StopAllBelow();
}

void Stage::SwapInPending() {
    if (!m_pending) return;
    EndScene();  // done first, so that whatever the old scene unloads isn't taken from the new one's enter hooks

    const Reprieve reprieve;
    // Emptied before the enter hooks, so that a scene they ask for waits for its own turn.
    m_scene = std::exchange(m_pending, nullptr);
    m_scene->MarkRunning(true);
    m_scene->CallEnterHooks();
}

void Stage::SetNotification(Ref<Node> node) {
    // Gives up if an exit hook has placed the node elsewhere, or if it is a root already.
    if (node && (node->Detach()->Parent() || IsRoot(*node))) return;
    if (const Ref<Node> former = std::exchange(m_notification, node)) {
        TakeOff(*former);
        if (!former->m_running) former->StopAllBelow();
        if (Reprieve::IsInForce()) Reprieve::Grant(former);
    }
    // An exit hook of the former node may have set another one, and then this one mustn't enter.
    if (!node || node != m_notification) return;
    node->MarkRunning(true);
    node->CallEnterHooks();
}

void Stage::Clear() {
    // An exit hook or a destructor may ask for yet another scene.
    while (m_scene || m_pending || m_notification) {
        EndScene();
        if (const Ref<Scene> pending = std::exchange(m_pending, nullptr)) pending->StopAllBelow();
        const Reprieve reprieve;
        SetNotification(nullptr);
    }
}

// The reverse of the drawing order: nodes in front of this one, then itself, then those with
// negative z.
void Stage::GatherListening(Node& tree, std::vector<Ref<Node>>& nodes) {
    if (!tree.m_running) return;
    const auto& below = tree.Below();
    auto next = below.rbegin();
    for (; next != below.rend() && (*next)->m_z >= 0; ++next) GatherListening(**next, nodes);
    if (tree.m_ears) nodes.emplace_back(&tree);
    for (; next != below.rend(); ++next) GatherListening(**next, nodes);
}

std::vector<Ref<Node>> Stage::ListeningNodes() const {
    std::vector<Ref<Node>> nodes;
    if (m_notification) GatherListening(*m_notification, nodes);
    if (m_scene) GatherListening(*m_scene, nodes);
    return nodes;
}

std::vector<Ref<TouchListener>> Stage::TouchListeners() const {
    std::vector<Ref<TouchListener>> listeners;
    for (const Ref<Node>& node : ListeningNodes()) {
        listeners.insert(listeners.end(), node->m_ears->touches.rbegin(), node->m_ears->touches.rend());
    }
    return listeners;
}

void Stage::HandOutKey(Key key, bool pressed) const {
    for (const Ref<Node>& node : ListeningNodes()) {
        // Holds the handler during its call. The running mark is checked as well, because an
        // earlier handler may have taken this node off the screen.
        const auto handler = node->m_ears->keys;
        if (handler && node->m_running) (*handler)(key, pressed);
    }
}

void ShowScene(Ref<Scene> scene) {
    Stage::Get().Show(std::move(scene));
}

Scene* RunningScene() {
    return Stage::Get().NewestScene();
}

void SetNotificationNode(Ref<Node> node) {
    Stage::Get().SetNotification(std::move(node));
}

Node* NotificationNode() {
    return Stage::Get().Notification();
}

}  // namespace engine
