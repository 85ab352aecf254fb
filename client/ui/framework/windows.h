#pragma once

#include "client/ui/framework/base_layer.h"

// Windows by their function id, from anywhere. They belong to the HUD: while no hub is shown, these functions return
// null.
//
//     const RegisterWindow<CGameMailUI> window(kFuncMail);                    // in the window's own file
//
//     OpenWindow(kFuncRecharge, kFuncTasks);                                  // the tasks open again when it closes
//     if (auto* mail = FindWindow<CGameMailUI>(kFuncMail)) mail->Refresh();   // in a reply's handler
//
// Any call of the game may close any window, so search for it again each time.

class CWindowDispatcher;
CWindowDispatcher* Windows();  // the HUD, or null

CGameBaseLayer* OpenWindow(EFUNC_TYPE id, EFUNC_TYPE back = kFuncNone);
CGameBaseLayer* FindWindow(EFUNC_TYPE id);

template <class T>
T* OpenWindow(EFUNC_TYPE id, EFUNC_TYPE back = kFuncNone) {
    return dynamic_cast<T*>(OpenWindow(id, back));
}
template <class T>
T* FindWindow(EFUNC_TYPE id) {
    return dynamic_cast<T*>(FindWindow(id));
}

// Registers how an id's window is created. Valid while this object exists and no newer one has the same id.
class CWindowRegistration {
public:
    using Factory = engine::Ref<CGameBaseLayer> (*)();

    CWindowRegistration(EFUNC_TYPE id, Factory factory);
    ~CWindowRegistration();
    CWindowRegistration(const CWindowRegistration&) = delete;
    CWindowRegistration& operator=(const CWindowRegistration&) = delete;

    static Factory Find(EFUNC_TYPE id);    // null for an id without a window
    static std::vector<EFUNC_TYPE> Ids();  // all that have one, from the lowest

private:
    const EFUNC_TYPE m_id;
    const Factory m_factory;
};

template <class T>
struct RegisterWindow : CWindowRegistration {
    explicit RegisterWindow(EFUNC_TYPE id)
        : CWindowRegistration(id, []() -> engine::Ref<CGameBaseLayer> { return engine::create<T>(); }) {}
};
