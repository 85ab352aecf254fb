#pragma once

#include "client/ui/framework/base_layer.h"

// What opens over the ladder's hall. Each shows what the client has been told by then.
engine::Ref<CGameBaseLayer> CreateLadderReports();
engine::Ref<CGameBaseLayer> CreateLadderRanking();
engine::Ref<CGameBaseLayer> CreateLadderRules();
