/*
 * Asks the scripts for the frame names of rims, with one shared helper for the three kinds.
 */
#include "client/ui/kit/rims.h"

#include "common/script/call_script.h"

namespace {

std::string AskForRim(const char* errorText, const char* function, int color, int camp) {
    const char* frame = nullptr;
    // A call that succeeds but leaves the frame null also gives an empty string. Otherwise the
    // caller gets its own copy of the script's text.
    return CallScript(errorText, function, "ii:s", color, camp, &frame) && frame ? frame : "";
}

}  // namespace

std::string GetItemRim(int color, int camp) {
    return AskForRim("CGameItemIcon::GetItemRim script error: %s", "GetItemRim", color, camp);
}

std::string GetBevelItemRim(int color, int camp) {
    return AskForRim("CGameItemIcon::GetBevelItemRim script error: %s", "GetBevelItemRim", color, camp);
}

std::string GetHeadRim(int colorLevel, int camp) {
    return AskForRim("CHeroHead::GetHeadRim script error: %s", "GetHeadRim", colorLevel, camp);
}
