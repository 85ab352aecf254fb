#pragma once

#include <string>
#include <vector>

#include "client/ui/framework/base_layer.h"
#include "common/protocol/tower.h"

// The content of the chests, in two lines. Shown when no chest can be opened. Any tap closes it.
class CGameBabelRewardUI : public CGameBaseLayer {
public:
    bool init() override;

protected:
    void addListener() override;
};

// What a chest or a fast climb has brought.
class CGameBabelGetRewardUI : public CGameBaseLayer {
public:
    bool init() override;
    void SetReward(const STowerClimb& gain);

protected:
    void addListener() override;

private:
    struct SRow {
        std::string picture;  // of a currency; otherwise it is an item
        std::string name;
        SReward item;
        int count = 0;
    };

    void FillRow(CWidgets& row, int index) const;

    std::vector<SRow> m_rows;
};
