// The entrance to the rankings.

#include "client/ui/framework/entrances.h"

namespace {

const RegisterEntrance entrance(kFuncRankings, [](SEntrance& rankings) {
    rankings.gate = FromLevel("misc", "open_top_level", "MSG_NEED_LEV");
});

}  // namespace
