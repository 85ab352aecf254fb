#pragma once

#include <optional>

#include "client/scene/hub/building_table.h"
#include "client/ui/framework/entrances.h"
#include "engine/base/geometry.h"

namespace engine {
class Text;
class Widget;
}  // namespace engine

class CShaderArmature;

// One row of the building table as the player sees it. It borrows its widgets from the city's layout.
class CBuilding {
public:
    // Nothing, and a log line, when the layout lacks one of the row's widgets.
    static std::optional<CBuilding> FromLayout(const SBuilding& row, engine::Widget& root);

    const SBuilding& Row() const { return *m_row; }
    engine::Widget& Body() const { return *m_body; }
    bool IsHit(engine::Vec2 point, CGameUser& user) const;  // never while it is away

    void SetDecoration(CShaderArmature* decoration) { m_decoration = decoration; }  // it greys and stops with it
    void Refresh(CGameUser& user);
    void Tick(CGameUser& user);  // for one that counts down
    void SetPresent(bool present, bool animated);

private:
    explicit CBuilding(const SBuilding& row) : m_row(&row) {}

    void SetOpen(bool open);
    void ShowTimeLeft(std::optional<SEntrance::TimeLeft> left);

    const SBuilding* m_row;
    engine::Widget* m_body = nullptr;
    engine::Text* m_name = nullptr;
    engine::Widget* m_mark = nullptr;
    engine::Text* m_countdownText = nullptr;
    engine::Widget* m_countdownPanel = nullptr;
    CShaderArmature* m_decoration = nullptr;
    std::optional<uint32_t> m_shownSeconds;
    bool m_present = true;
};
