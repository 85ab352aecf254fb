#include "client/ui/item/detail/source_panel.h"

#include "client/ui/framework/windows.h"

engine::Ref<CGameSource> CGameSource::Create(uint32_t, std::function<void()>, const char*) {
    return nullptr;
}

void ShowGetWay(uint32_t) {
    OpenWindow(kFuncGetWay);
}
