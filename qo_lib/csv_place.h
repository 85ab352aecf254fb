#pragma once

#include <string>

// Mistakes in the game's data, each told in one line that names its place.
//
//     LogMistake(csv.PlaceOf(row), "there is no city %d", id);
//
// They are counted and remembered, so that what merely follows from one can be logged as a notice.
namespace qo_lib {

void LogMistake(const std::string& place, const char* format, ...) __attribute__((format(printf, 2, 3)));
int CountMistakes();                                    // of this thread
bool IsMistakeIn(const std::string& place, int since);  // at it or within it, after so many others

// A mistake in a text that has just been read from a table: in the cell that was last asked for by its column, or in
// an item of its list. Any other text is an error without a place.
void LogCellMistake(const char* text, const char* format, ...) __attribute__((format(printf, 2, 3)));
// The same for a number that ends before its text does. Blanks may follow it, and other texts are in order.
void CheckNumberEnd(const char* text, const char* end);

}  // namespace qo_lib
