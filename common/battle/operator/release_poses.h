#pragma once

class CAction;
class CReleaseAction;

// These give the caster of a skill the action that shows the phase. Null when the caster can't take it now.
CAction* TakePreActPose(const CReleaseAction& release);
CAction* TakeLoadingPose(const CReleaseAction& release);
CAction* TakeLaunchPose(const CReleaseAction& release);
