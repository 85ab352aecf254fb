#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "client/ui/framework/base_layer.h"
#include "client/ui/kit/hero_head.h"
#include "common/systems/tower/hero_state.h"

// The next opponent: a portrait with level and name, up to five fighters, and a button.
//
//     SRival rival;
//     rival.picture = babel.enemyPicture;
//     rival.name = babel.enemyName;
//     rival.fighters.push_back({CStarLvHead::CreateHead(*enemy, false), babel.enemyStates[0]});
//     rival.onFight = [] { ChooseLineUp({kLineUpTower}); };
//     ShowRival(*this, std::move(rival));
struct SRival {
    struct SFighter {
        engine::Ref<CStarLvHead> head;
        std::optional<SBabelHeroState> state;  // the remaining strength, where that matters
    };

    std::string picture;  // a frame; an unknown one shows as the default head
    int level = 0;
    std::string name;
    std::string aside;  // said behind the name
    engine::Color asideColor = engine::kWhite;
    std::vector<SFighter> fighters;
    std::string buttonFrame = "rival_fight.png";  // or "decorate_255.png", for a change of heroes
    std::function<void()> onFight;                // without it there is no button; the popup closes afterwards
};

// Over the window, until the next touch.
void ShowRival(CGameBaseLayer& parent, SRival rival);
