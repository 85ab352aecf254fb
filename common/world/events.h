#pragma once

#include "qo_lib/event.h"
#include "qo_lib/log.h"

// The game's function for sending an event. Handlers run at once and may destroy anything, so hold ids during the call,
// not pointers.
template <class... Args>
void Broadcast(qo_lib::QoEventDefine& event, Args... args) {
    qo_lib::eventBroadcast().SendEvent(&event, args...);
}

// Lets the object hear the event while the object exists.
template <class T, class Member>
void Listen(qo_lib::QoEventDefine& event, T* object, Member handler) {
    if (qo_lib::eventBroadcast().RegisterEventNotify(&event, object, handler)) return;
    qo_lib::qoLog().Error("cannot listen to '%s': %s", event.name, qo_lib::eventBroadcast().GetError());
}
