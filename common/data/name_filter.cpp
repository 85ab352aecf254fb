/*
 * Keeps a list of banned words and searches texts for them. The words have to be added before the
 * checks, since an empty list accepts every text.
 */
#include "common/data/name_filter.h"

#include <algorithm>

#include "qo_lib/csv.h"
#include "qo_lib/log.h"

void CChecker::AddBanned(std::string word) {
    m_words.push_back(std::move(word));
}

void CChecker::AddBannedByCsv(const char* path, const char* column) {
    qo_lib::QoCsv csv;
    if (!csv.LoadFile(path)) {
        qo_lib::qoLog().Notice("CChecker::AddBannedByCsv  load csv %s error", path);
        return;
    }
    if (!csv.FindTitles(column)) return;
    for (int row = csv.TitleLine() + 1; row < csv.Size(); ++row) {
        const char* word = csv[row][column].Str();
        // An empty word is found in every text, so a single blank cell would make all names
        // unacceptable.
        if (*word) AddBanned(word);
    }
}

bool CChecker::CheckBanned(const std::string& text) const {
    std::string joined = text;
    joined.erase(std::remove(joined.begin(), joined.end(), ' '), joined.end());
    return std::none_of(m_words.begin(), m_words.end(), [&](const std::string& word) {
        // "b a d" is found as "bad" in the joined text. The original is searched too, because a
        // banned word that contains a space can't occur in the joined one.
        return text.find(word) != text.npos || joined.find(word) != joined.npos;
    });
}

// Checks both spellings, because the words are stored exactly as they are in the file.
bool CChecker::CheckName(const std::string& name) const {
    std::string lowered = name;
    for (char& letter : lowered) {
        // Changes only the letters A to Z; other bytes, such as those of UTF-8 characters beyond
        // ASCII, stay as they are.
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    }
    return CheckBanned(name) && CheckBanned(lowered);
}
