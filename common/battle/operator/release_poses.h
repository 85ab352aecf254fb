#pragma once

class CAction;
class CReleaseAction;

// Give a skill's caster the action that shows the phase. Null when he cannot take it now.
CAction* TakePreActPose(const CReleaseAction& release);
CAction* TakeLoadingPose(const CReleaseAction& release);
CAction* TakeLaunchPose(const CReleaseAction& release);
