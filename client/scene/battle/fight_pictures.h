#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/render/texture.h"

class CGameNpc;
struct SMeetEnemy;

// Reads the pictures of a fight's figures, effects and numbers ahead, on another thread, so that the first blow of a
// kind does not make the fight stutter. It keeps them as long as it lives.
class CFightPictures {
public:
    CFightPictures();

    void Prepare(const CGameNpc& npc);          // what its skills show
    void Prepare(const SMeetEnemy& encounter);  // the figures of all waves

private:
    struct SKept {
        std::vector<engine::Ref<engine::Texture>> textures;
    };

    void PrepareEffect(const std::string& name);
    void PreparePicture(const std::string& file);

    std::set<std::string> m_names;
    const std::shared_ptr<SKept> m_kept = std::make_shared<SKept>();  // pictures under way know it weakly
};
