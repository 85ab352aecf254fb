#pragma once

#include <optional>

#include "engine/tree/scene.h"
#include "qo_lib/ini.h"

// The first scene: the channel's logo or the game's, for two seconds from when the channel SDK is ready. The launcher
// follows it.
class CWellcome : public engine::ColorLayer {
public:
    static engine::Ref<engine::Scene> scene();

    bool init() override;
    void update(float seconds) override;

private:
    bool IsOver();

    qo_lib::QoIni m_config;
    bool m_skipped = false;
    std::optional<uint32_t> m_start;
};
