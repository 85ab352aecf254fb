#pragma once

namespace desktop {

class Tour;

// The steps of the tour "modes", in the order of their story. Each begins and ends in the city, and finds what the
// former ones have left.
void OpenTheShells(Tour& tour);
void EngraveTheMarks(Tour& tour);

}  // namespace desktop
