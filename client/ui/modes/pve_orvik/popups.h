#pragma once

#include "client/ui/framework/base_layer.h"

// The popups over the ladder's hall. Each shows what the client knows at that time.
engine::Ref<CGameBaseLayer> CreateLadderReports();
engine::Ref<CGameBaseLayer> CreateLadderRanking();
engine::Ref<CGameBaseLayer> CreateLadderRules();
