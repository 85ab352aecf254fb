#include "client/ui/framework/window_dispatcher.h"

#include "client/core/game_client.h"
#include "client/ui/framework/item_source.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/windows.h"

using namespace engine;

namespace {

constexpr EFUNC_TYPE kFirstFunction = kFuncHeroes;
constexpr EFUNC_TYPE kLastFunction = kFuncCampWarShop;

constexpr int kDialogZ = 500;     // of every window that the table does not name
constexpr int kBelowBarsZ = 120;  // gold, diamonds and stamina stay in sight

constexpr struct {
    EFUNC_TYPE id;
    int z;
} kDepths[] = {
    {kFuncHeroes, kBelowBarsZ},    {kFuncBag, kBelowBarsZ},
    {kFuncTasks, kBelowBarsZ},     {kFuncOrvik, kBelowBarsZ},
    {kFuncCampaign, kBelowBarsZ},  {kFuncStageInfo, kBelowBarsZ},
    {kFuncMining, kBelowBarsZ},    {kFuncShop, kBelowBarsZ},
    {kFuncFamily, kBelowBarsZ},    {kFuncMerchant, kBelowBarsZ},
    {kFuncLottery, kBelowBarsZ},   {kFuncExplore, kBelowBarsZ},
    {kFuncWorldBoss, kBelowBarsZ}, {kFuncEmptyBuilding, kBelowBarsZ},
    {kFuncChips, kBelowBarsZ},     {kFuncExplorePlace, kBelowBarsZ},
    {kFuncMarkChange, 501},        {kFuncGroups, 501},
    {kFuncGroupUp, 502},           {kFuncLoginShop, 1000},
};

// Any of them may close others.
void TellWindowsOn(Node& parent) {
    const Ref<Node> alive(&parent);
    for (const Ref<Node>& child : parent.Children()) {
        auto* window = child->Parent() == &parent ? dynamic_cast<CGameBaseLayer*>(child.Get()) : nullptr;
        if (!window) continue;
        window->OnPlayerChanged();
        TellWindowsOn(*window);
    }
}

int DepthOf(EFUNC_TYPE id) {
    for (const auto& row : kDepths) {
        if (row.id == id) return row.z;
    }
    return kDialogZ;
}

bool IsFunction(int id) {
    return id >= kFirstFunction && id <= kLastFunction;
}

}  // namespace

CGameBaseLayer* CWindowDispatcher::OpenFunction(EFUNC_TYPE id, EFUNC_TYPE back) {
    if (id != kFuncChatBlockList) DropFunction(kFuncChat);

    Ref<CGameBaseLayer> window(GetFunction(id));
    if (!window) {
        const CWindowRegistration::Factory make = IsFunction(id) ? CWindowRegistration::Find(id) : nullptr;
        if (!make) {
            ShowTip(LanStringFind("FUNCTION_UNOPEND"));
            return nullptr;
        }
        window = make();
        AddWindow(id, window);
    }
    m_hasOpened = true;
    if (!window || window->Parent() != this) return nullptr;  // it may close itself when it enters

    window->BringToFront();
    if (window->m_back == kFuncNone && back != id && GetFunction(back)) window->m_back = back;
    return window.Get();
}

CGameBaseLayer* CWindowDispatcher::GetFunction(EFUNC_TYPE id) const {
    return IsFunction(id) ? Child<CGameBaseLayer>(id) : nullptr;
}

CGameBaseLayer* CWindowDispatcher::AddWindow(EFUNC_TYPE id, const Ref<CGameBaseLayer>& window) {
    if (window && App()) App()->Panels().OpenPanel(static_cast<uint16_t>(id));
    return Add(window, DepthOf(id), id);
}

void CWindowDispatcher::DropFunction(EFUNC_TYPE id) {
    CGameBaseLayer* window = GetFunction(id);
    if (!window) return;
    if (IsItemSource(id)) setToSource(kFuncNone);
    TakeOff(*window);
}

void CWindowDispatcher::TellPlayerChanged() {
    TellWindowsOn(*this);
}

void CWindowDispatcher::TakeOff(CGameBaseLayer& window) {
    // The list belongs to the current hub. A previous hub may still be closing its windows.
    if (IsFunction(window.Tag()) && Windows() == this) App()->Panels().ClosePanel(static_cast<uint16_t>(window.Tag()));
    window.Remove();
}

void CWindowDispatcher::Close(CGameBaseLayer& window) {
    const auto id = static_cast<EFUNC_TYPE>(window.Tag());
    const EFUNC_TYPE back = window.m_back;
    const Ref<Node> alive(this);
    TakeOff(window);
    if (Windows() != this) return;

    if (IsItemSource(id)) openToSource();
    if (back == kFuncNone) return;
    if (CGameBaseLayer* former = OpenFunction(back)) former->OpenUI();
}

void CWindowDispatcher::addUserInfoCount() {
    ++m_fullScreenWindows;
    ShowUserInfo(false);
}

void CWindowDispatcher::subUserInfoCount() {
    if (m_fullScreenWindows > 0) --m_fullScreenWindows;
    if (m_fullScreenWindows == 0) ShowUserInfo(true);
}
