#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "client/systems/task_client.h"
#include "client/ui/framework/base_layer.h"
#include "client/ui/framework/tabs.h"

class CGridList;

// The player's tasks in two lists, those of the story and those of the day. Completed ones come first, and a tap claims
// their rewards. For the others a button leads to the place where they can be done.
class CGameTaskOpenUI : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override { setTaskType(0); }  // the player returns from the place of a daily task

    void setTaskType(int type);  // 0 shows the tasks of the day, any other type those of the story
    void UpdateUI();
    void ShowReward(const STaskInfo& task);

private:
    enum ETab { kStoryTab, kDailyTab };
    struct SRow {
        uint32_t taskId;
        CGameSystemTaskClt::EState state;
    };

    void ShowTab();
    void SetTongXunShow(bool shown);
    void TouchEvent_Task(int index);
    void TouchEvent_OneKey();

    const std::vector<SRow>& Rows() const { return m_rows[m_tabs.Chosen()]; }
    ptrdiff_t CountFinishable() const;  // in the list that is shown
    void FillRow(CWidgets& row, int index);
    static void ShowProgress(CWidgets& row, const STaskInfo& task);
    static void ShowCardDays(CWidgets& row);
    static void ShowRewards(CWidgets& row, const STaskInfo& task);

    CTabs m_tabs;
    CGridList* m_list = nullptr;
    std::vector<SRow> m_rows[2];  // by tab
};
