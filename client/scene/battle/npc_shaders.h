#pragma once

#include <cstdint>
#include <list>

#include "engine/render/material.h"

class CDisplayNpc;

// A look that a skill asks for: the script function GetNpcSharderInfo knows the file of each type.
struct SNpcShader {
    int32_t type = 0;
    int32_t value = 0;
    float first = 0;
    float second = 0;
};

// The shaders on one figure. The latest one is visible. Without any, the figure is drawn plainly, together with all
// others.
class CNpcShaders {
public:
    explicit CNpcShaders(CDisplayNpc& figure) : m_figure(figure) {}

    void Add(const SNpcShader& shader);
    void Remove(const SNpcShader& shader);  // the oldest that is equal
    void SetTime();                         // for shaders that move; in each frame

private:
    struct SRequest {
        SNpcShader shader;
        engine::Ref<engine::Material> material;  // null when it could not be built
        bool usesTime = false;
    };

    void Apply();

    CDisplayNpc& m_figure;
    std::list<SRequest> m_requests;
};
