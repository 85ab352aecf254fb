#pragma once

#include <string>

// Mistakes in the game's data, each told in one line that names its place.
//
//     LogMistake(csv.PlaceOf(row), "there is no city %d", id);
//
// They are counted and remembered, so that a mere consequence of one can be logged as a notice.
namespace qo_lib {

void LogMistake(const std::string& place, const char* format, ...) __attribute__((format(printf, 2, 3)));
int CountMistakes();                                    // of this thread
bool IsMistakeIn(const std::string& place, int since);  // at the place or within it; "since" is an earlier count

// A mistake in a text that has just been read from a table: in the cell that was last asked for by its column, or in
// an item of its list. For any other text the log names no place.
void LogCellMistake(const char* text, const char* format, ...) __attribute__((format(printf, 2, 3)));
// The same for such a text when reading its number has ended before anything but blanks, or when the number is too
// large for its field. Texts from elsewhere are not checked.
void CheckNumber(const char* text, const char* end, bool fits = true);

}  // namespace qo_lib
