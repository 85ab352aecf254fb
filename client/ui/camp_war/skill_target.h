#pragma once

// Lets the Sovereign choose the city for a decree, and proclaims it there.
void ChooseSkillTarget(int skill);
