#include "client/ui/kit/user_head.h"

#include "common/data/head_table.h"
#include "common/data/npc_table.h"
#include "engine/pictures/sheets.h"

std::string UserHeadFrame(uint32_t headId) {
    const SNpc* hero = ResFindNpc(static_cast<int>(headId));
    const SShowHead* special = ResFindShowHead(headId);
    const std::string frame = hero ? hero->head : special ? special->path : "";
    return engine::FindFrame(frame) ? frame : "head1000.png";
}
