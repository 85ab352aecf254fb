#pragma once

#include <map>
#include <set>
#include <string>

#include "client/core/pictures_ahead.h"
#include "common/battle/release/release_param.h"

class CGameNpc;
struct SMeetEnemy;
struct SNpc;

// Reads the pictures of a fight's figures, effects and numbers ahead, on another thread, so that no first of a kind
// makes the fight stutter: a fighter who walks in, a blow, or somebody who is summoned. It keeps them as long as it
// lives.
class CFightPictures {
public:
    CFightPictures();

    void Prepare(const CGameNpc& npc);          // itself, what its skills show, and whom they summon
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
