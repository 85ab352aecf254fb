#pragma once

#include "engine/figures/armature.h"

class CGameSceneLayer;

// An animated prop of the city. Beside a closed building it is grey and stands still.
class CShaderArmature : public engine::Armature {
public:
    using Armature::Armature;

    void setGray();
    void clearGray();
};

// Puts the props of mainEffect.csv in the places of their placeholders. A row that fits nothing is skipped.
void LoadMainEffect(CGameSceneLayer& front, CGameSceneLayer& center);
