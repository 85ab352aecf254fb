#include "client/ui/item/detail/item_detail.h"

#include "client/ui/framework/windows.h"

void ShowItemDetail(uint32_t) {
    OpenWindow(kFuncItemDetail);
}
