#pragma once

#include <string>
#include <vector>

#include "client/ui/framework/base_layer.h"
#include "common/protocol/tower.h"

// What the chests hold, in two lines: shown when none is to be had. Any touch closes it.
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
        std::string picture;  // of a currency; else it is an item
        std::string name;
        SReward item;
        int count = 0;
    };

    void FillRow(CWidgets& row, int index) const;

    std::vector<SRow> m_rows;
};
