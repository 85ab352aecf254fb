#pragma once

#include <vector>

#include "engine/tree/scene.h"

namespace engine {

// Owns the two roots of the screen: the scene and the notification node. Only the engine uses it; the game uses
// scene.h.
//
// A scene stops running as soon as another one is asked for. It is still drawn until the switch, and its exit hooks are
// called then.
class Stage {
public:
    static Stage& Get();
    static bool IsRoot(const Node& node);
    static void TakeOff(Node& tree);  // it stops running, loses its touches and has its exit hooks called

    void Show(Ref<Scene> scene);
    bool IsSwapPending() const { return static_cast<bool>(m_pending); }
    void SwapInPending();
    Scene* NewestScene() const { return m_pending ? m_pending.Get() : m_scene.Get(); }

    void SetNotification(Ref<Node> node);
    Node* Notification() const { return m_notification.Get(); }

    void Draw(Canvas& canvas) const;
    std::vector<Ref<TouchListener>> TouchListeners() const;  // front to back
    void HandOutKey(Key key, bool pressed) const;
    void Clear();

private:
    static void GatherListening(Node& tree, std::vector<Ref<Node>>& nodes);
    std::vector<Ref<Node>> ListeningNodes() const;
    void EndScene();

    Ref<Scene> m_scene;
    Ref<Scene> m_pending;
    Ref<Node> m_notification;
};

}  // namespace engine
