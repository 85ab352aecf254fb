#pragma once

#include "client/ui/framework/function_ids.h"
#include "engine/tree/layer.h"

struct SPullTable;

// The buttons of "activityBtn.csv", which fan out of the HUD's lower left corner in a row and a column.
class CGameUIActivityList : public engine::Layer {
public:
    static constexpr engine::Vec2 kHome{42, 84};
    static constexpr const char* kFrame = "button_85.png";

    bool init() override;  // fails without its table

    void OpenUI();
    void closeUI();  // nothing while it moves

private:
    struct SArm {
        engine::Vec2 direction;
        std::vector<engine::Node*> buttons = {};
        engine::Node* strip = nullptr;
    };

    void PutButton(const SPullTable& row);
    void PutStrip(SArm& arm, float degrees);
    void Fan(bool out);
    void Touch_Activity(EFUNC_TYPE id);

    SArm m_row{{1, 0}};
    SArm m_column{{0, 1}};
    bool m_open = false;  // and at rest
};
