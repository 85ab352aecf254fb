#pragma once

#include "common/battle/release/release_action.h"

// In a local fight a release moves from phase to phase without a pause.
class CReleaseCtrl_CltReal : public IReleaseActionControl {
public:
    using IReleaseActionControl::IReleaseActionControl;

    void Control_PreActEnd() override { m_release->Play(); }
    void Control_LoadingEnd() override { m_release->Play(); }
    void Control_LaunchEnd() override { m_release->Play(); }
};

// In a server's fight it waits for the server's message.
class CReleaseCtrl_Clt : public IReleaseActionControl {
public:
    using IReleaseActionControl::IReleaseActionControl;

    void Control_PreActEnd() override { AskOperator(); }
    void Control_LoadingEnd() override { AskOperator(); }

private:
    void AskOperator() const;
};

std::unique_ptr<IReleaseActionControl> MakeReleaseControl(const CGameCreature& caster, EReleaseType mode);
