#pragma once

#include <map>
#include <set>
#include <string>

#include "client/core/pictures_ahead.h"
#include "common/battle/release/release_param.h"

class CGameNpc;
struct SMeetEnemy;
struct SNpc;

// Reads the pictures of a fight's figures, effects and numbers in advance on another thread. So the fight doesn't
// stutter when a new kind of fighter, blow or summoned creature appears. It keeps them while it exists.
class CFightPictures {
public:
    CFightPictures();

    void Prepare(const CGameNpc& npc);          // the fighter, what its skills show, and the creatures that it summons
    void Prepare(const SMeetEnemy& encounter);  // the figures of all waves

private:
    void PrepareSummoned(const ExprList& formulas);
    void PrepareSummoned(const SReleaseParam& param);
    const std::string& FigureOf(const SNpc& npc);  // its picture
    void PrepareEffect(const std::string& name);

    std::map<std::string, std::string> m_figures;  // pictures by avatar
    std::set<std::string> m_effects;
    CPicturesAhead m_pictures;
};
