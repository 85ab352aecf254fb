/*
 * Falls back to the default picture when no sheet has the head table's frame.
 */
#include "client/ui/kit/user_head.h"

#include "common/data/head_table.h"
#include "engine/pictures/sheets.h"

std::string UserHeadFrame(uint32_t headId) {
    const std::string frame = HeadFrame(headId);
    return engine::FindFrame(frame) ? frame : "head1000.png";
}
