#pragma once

#include <cstdint>
#include <vector>

#include "client/ui/framework/widgets.h"
#include "engine/scrolling/scroll_view.h"

struct SActivityInfo;
struct SActivityReward;

// One activity in the window of the activities: its banner, and below that its text, its ranking and its rewards. It is
// created again when the definition may have changed.
class CActivityPage : public engine::Node, protected CWidgets {
public:
    explicit CActivityPage(uint64_t activityId) : m_activityId(activityId) {}
    bool init() override;

    engine::ScrollView& Content() { return Get<engine::ScrollView>(kContent); }
    void ReloadReward();  // the buttons that claim
    void ReloadTop();

private:
    static constexpr int kContent = 148;

    struct SRewardRow {
        int32_t key;
        engine::Ref<engine::Widget> row;
    };

    void ShowPicture(int tag, int kind, int slot);
    void AddText(const std::string& text);
    engine::Ref<engine::Widget> AddHeading(const char* textKey);
    void AddRanking();
    void AddRewards(const SActivityInfo& activity);
    void AddReward(int32_t key, const SActivityReward& reward, bool isClaimable);
    void Append(const engine::Ref<engine::Node>& block);  // below the others
    void Arrange();

    void AskForTop();
    void WaitForTop();

    const uint64_t m_activityId;
    std::vector<engine::Ref<engine::Node>> m_blocks;
    std::vector<SRewardRow> m_rewards;
    engine::Ref<engine::Widget> m_ranking;
};
