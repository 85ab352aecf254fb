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
//
// The numbers in function_ids.h are given, because tables and scripts use them. A window that they don't name brings a
// number of its own, from 1000, that no other window has. It stands in the window's file, or in a header of its
// feature:
//
//     constexpr EFUNC_TYPE kFuncFamilyHistory{1000};
//     const RegisterWindow<CFamilyHistory> window(kFuncFamilyHistory, kBelowBars);
//
// When the city has a button or a building for the window, its number stands in function_ids.h instead: hud_icons.cpp
// and building_table.cpp can't include a feature's files.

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

// Where a window lies among the others. Of equals, the one that was opened last is in front.
constexpr int kBelowBars = 120;  // gold, diamonds and stamina stay in sight
constexpr int kAboveBars = 500;

// Registers how an id's window is created. Valid while this object exists and no newer one has the same id.
class CWindowRegistration {
public:
    using Factory = engine::Ref<CGameBaseLayer> (*)();

    CWindowRegistration(EFUNC_TYPE id, int depth, Factory factory);
    ~CWindowRegistration();
    CWindowRegistration(const CWindowRegistration&) = delete;
    CWindowRegistration& operator=(const CWindowRegistration&) = delete;

    static const CWindowRegistration* Find(EFUNC_TYPE id);  // null for an id without a window
    static std::vector<EFUNC_TYPE> Ids();                   // of all registrations, from the lowest

    const EFUNC_TYPE id;
    const int depth;
    const Factory make;
};

template <class T>
struct RegisterWindow : CWindowRegistration {
    explicit RegisterWindow(EFUNC_TYPE id, int depth = kAboveBars)
        : CWindowRegistration(id, depth, []() -> engine::Ref<CGameBaseLayer> { return engine::create<T>(); }) {}
};
