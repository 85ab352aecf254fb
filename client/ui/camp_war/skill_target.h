#pragma once

// Lets the head of a camp choose the city for one of its skills, and uses it there.
void ChooseSkillTarget(int skill);
