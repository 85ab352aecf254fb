#pragma once

#include <memory>
#include <set>
#include <string>

#include "client/core/pictures_ahead.h"

namespace qo_lib {
class QoIni;
}

// Sheets, armatures and effects that belong to no window. What a node still shows survives their removal.
class CPreloads {
public:
    explicit CPreloads(const qo_lib::QoIni& config) : m_config(config) {}

    void LoadAllPlistRes() const;
    void LoadCommonPlist() const;
    void LoadHeroRes() const;
    void RemoveAllRes() const;

    // The pictures that "list" names: the hub's, read or kept while the title or a battle is shown. The next hub takes
    // them over.
    void ReadHub(void (*list)(CPicturesAhead& pictures));
    void ForgetHub() { m_hub.reset(); }

    // The animation files of a battle, to be dropped when the player leaves its map.
    void addEfectPlist(const std::string& file);
    void removeAllEfectPlist();

private:
    const qo_lib::QoIni& m_config;
    std::set<std::string> m_effects;
    std::unique_ptr<CPicturesAhead> m_hub;
};
