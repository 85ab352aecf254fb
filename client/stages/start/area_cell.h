#pragma once

#include "engine/text/label.h"

struct SAreaInfo;

// A server in one line: its number, its name and its state. It keeps nothing of the entry but the id.
class CGameAreaCell : public engine::Node {
public:
    enum EMode { kInList, kAlone };  // a list's cell is ruled off, and shines when its server is recommended

    CGameAreaCell(engine::Size size, EMode mode);

    void RefreshAreaInfo(const SAreaInfo* server);  // nothing for null
    int GetServerId() const { return m_serverId; }

private:
    void FitName();

    const EMode m_mode;
    engine::Label& m_number;
    engine::Label& m_name;
    engine::Label& m_state;
    int m_serverId = 0;
};
