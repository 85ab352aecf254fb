#pragma once

#include <memory>
#include <string_view>
#include <vector>

namespace qo_lib {
class QoIni;
}

class CGameStage;

// Owns the stages, of which one at most is current.
class CStageList {
public:
    CStageList();
    ~CStageList();

    bool CreateStage(std::string_view name, const qo_lib::QoIni& config);
    bool InitStage(const qo_lib::QoIni& config);  // all three, up to the first that fails
    void DestroyStage(std::string_view name);
    void DestroyAll();  // the last first

    CGameStage* FindStage(std::string_view name) const;
    CGameStage* GetCurStage() const { return m_current; }
    bool IsIn(std::string_view name) const;   // whether it is the current one
    bool SetCurStage(std::string_view name);  // false, and nothing changes, for the current one or an unknown name

private:
    std::vector<std::unique_ptr<CGameStage>> m_stages;
    CGameStage* m_current = nullptr;
};
