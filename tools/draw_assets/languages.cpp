/*
 * Turns text files, whose lines hold a key, an English and a Chinese text below a table's name in
 * brackets, into CSV files held in memory. LanguageTables feeds the files to one Gatherer, which
 * splits each line into cells, checks the texts and appends a row to one CSV file per language.
 * The keys seen are shared by all files, so duplicates are found across them, while each file has
 * to name its tables anew. A faulty line is reported and marks the run as failed, but the lines
 * after it are still checked.
 */
#include "tools/draw_assets/languages.h"

#include <glib.h>

#include <algorithm>
#include <array>
#include <cctype>

namespace art {
namespace {

struct Table {
    const char* name;
    const char* keyPrefix;  // the game keeps all texts in one place, and puts this before the table's keys
};
constexpr Table kTables[] = {{"message", ""}, {"message_table", "table_"}, {"message_ui", ""}};
// AddText expects one cell for each entry here, after the key, so another column also changes what
// a line must hold.
constexpr std::array<const char*, 2> kFilePrefixes = {"", "zh_"};  // in the order of the columns
constexpr std::string_view kBar = " | ";

// One thing has one name: words that the game does not use, and what it says in their place.
constexpr std::pair<std::string_view, std::string_view> kUnusedWords[] = {
    {"whom", "who"},       {"whoever", "anyone who"}, {"anew", "again"},
    {"worship", "salute"}, {"plunder", "raid"},       {"您", "你"},
    {"战斗力", "战力"},    {"绝技", "大招"},          {"洗炼", "洗练"},
    {"兑换码", "礼包码"},  {"灵魂交换", "灵魂兑换"},
};

std::string_view Trimmed(std::string_view text) {
    const size_t first = text.find_first_not_of(" \t\r");
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(" \t\r") + 1 - first);
}

// A cell that stands in quotes keeps its outer blanks and its bars.
std::vector<std::string> Cells(std::string_view line) {
    std::vector<std::string> cells;
    while (true) {
        line = Trimmed(line);
        // In the line "a | b" | c the closing quote is at 6. The search for a bar starts there,
        // passes over the one inside the quotes and finds the next at 7.
        const size_t closing = line.substr(0, 1) == "\"" ? line.find('"', 1) : line.npos;
        const size_t bar = line.find(kBar, closing == line.npos ? 0 : closing);
        const std::string_view cell = Trimmed(line.substr(0, bar));
        // Quotes are dropped only when the closing one ends the cell, so "Go" now, with a word
        // after the quotes, keeps them.
        const bool quoted = closing != line.npos && closing + 1 == cell.size();
        cells.emplace_back(quoted ? cell.substr(1, closing - 1) : cell);
        if (bar == line.npos) return cells;
        line.remove_prefix(bar + kBar.size());
    }
}

// The letters of a text's placeholders: "ds" for "%02d of %s".
std::string Placeholders(const std::string& text) {
    std::string letters;
    for (size_t at = 0; (at = text.find('%', at)) != text.npos; ++at) {
        // Skips flags, width, precision and length, to reach the letter that tells the type. In
        // "%%" it stops at the second sign, which is no letter, and the loop's step then passes
        // it, so that "%%d" yields nothing.
        at = text.find_first_not_of("-+#'0123456789.hl", at + 1);
        if (at == text.npos) break;
        if (std::isalpha(static_cast<unsigned char>(text[at]))) letters += text[at];
    }
    return letters;
}

bool IsLetter(char byte) {
    return std::isalpha(static_cast<unsigned char>(byte)) != 0;
}

// The unused word that stands in a text, or none. An English word counts only as a whole.
const std::pair<std::string_view, std::string_view>* UnusedWord(const std::string& text) {
    // The added blanks give a word at either end of the text a neighbour, so that both bytes
    // tested below are within the string.
    std::string lower = " " + text + " ";
    std::transform(lower.begin(), lower.end(), lower.begin(), [](unsigned char byte) { return std::tolower(byte); });
    for (const auto& word : kUnusedWords) {
        const size_t at = lower.find(word.first);
        if (at == lower.npos) continue;
        const bool whole = !IsLetter(lower[at - 1]) && !IsLetter(lower[at + word.first.size()]);
        // "anew" is not found inside "Janewood", because letters surround it. Chinese puts no
        // blanks between words, so there a match counts anywhere.
        if (whole || !IsLetter(word.first.front())) return &word;
    }
    return nullptr;
}

// Chinese has its own, wider marks. Semicolons also separate the values of a text, and may stand anywhere.
bool HasNarrowMark(const std::string& text) {
    const auto isChinese = [&text](size_t at) {
        const unsigned char lead = at < text.size() ? static_cast<unsigned char>(text[at]) : 0;
        // In UTF-8 these bytes begin the characters U+4000 to U+9FFF. Each takes three bytes, so
        // one that ends right before a mark begins at - 3. Read has checked the encoding, which
        // rules out that such a byte stands in the middle of a character.
        return lead >= 0xE4 && lead <= 0xE9;
    };
    for (size_t at = 0; (at = text.find_first_of(",:!?()", at)) != text.npos; ++at) {
        if (isChinese(at + 1) || (at >= 3 && isChinese(at - 3))) return true;
    }
    return false;
}

// Turns a backslash followed by n into a real line break and doubles quotes. Only a field with a
// comma, a quote or a line break is put in quotes: say "hi" becomes "say ""hi""".
std::string CsvField(const std::string& text) {
    std::string field;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text.compare(i, 2, "\\n") == 0) {
            field += '\n';
            ++i;
        } else {
            field.append(text[i] == '"' ? 2 : 1, text[i]);
        }
    }
    return field.find_first_of(",\"\n") == field.npos ? field : '"' + field + '"';
}

// Gathers the lines of all features, and knows where each key was first seen.
class Gatherer {
public:
    void Read(const fs::path& file) {
        const std::optional<std::string> content = ReadFile(file);
        if (!content) Fail(file, "cannot be read");
        m_table = nullptr;
        int number = 0;
        for (const std::string& text : Split(content.value_or(""), '\n')) {
            const std::string where = file.string() + ":" + std::to_string(++number);
            if (!g_utf8_validate(text.data(), static_cast<gssize>(text.size()), nullptr)) {
                Fail(where, "save the file in UTF-8");
                // HasNarrowMark relies on valid UTF-8, so the rest of the file is given up.
                return;
            }
            const std::string_view line = Trimmed(text);
            if (line.empty() || line.front() == '#') continue;
            line.front() == '[' ? ChooseTable(line, where) : AddText(Cells(line), where);
        }
    }

    std::map<fs::path, std::string> files;

private:
    bool ChooseTable(std::string_view line, const std::string& where) {
        for (const Table& table : kTables) {
            if (line != std::string("[") + table.name + "]") continue;
            m_table = &table;
            return true;
        }
        return Fail(where, "unknown table " + std::string(line));
    }

    bool AddText(const std::vector<std::string>& cells, const std::string& where) {
        const auto isEmpty = [](const std::string& cell) { return cell.empty(); };
        if (!m_table) return Fail(where, "no table is named above, such as [message_ui]");
        if (cells.size() != 1 + kFilePrefixes.size() || std::any_of(cells.begin(), cells.end(), isEmpty)) {
            return Fail(where, "a line should be: key | English | Chinese");
        }
        const std::string& key = cells[0];
        // The prefix counts here because the game keeps all texts in one place: "x" in
        // message_table clashes with "table_x" in message_ui.
        const auto [first, isNew] = m_keys.emplace(m_table->keyPrefix + key, where);
        if (!isNew) return Fail(where, "duplicate key \"" + key + "\", see " + first->second);

        for (size_t language = 0; language < kFilePrefixes.size(); ++language) {
            const std::string& text = cells[1 + language];
            // English is the reference, and passes against itself. The order matters too: "ds" for
            // "%d of %s" differs from "sd".
            if (Placeholders(text) != Placeholders(cells[1])) return Fail(where, "the placeholders differ");
            if (const auto* word = UnusedWord(text)) {
                return Fail(where, "the game does not say \"" + std::string(word->first) + "\" but \"" +
                                       std::string(word->second) + "\"");
            }
            if (HasNarrowMark(text)) return Fail(where, "Chinese characters need wide marks, such as ，：！？（）");
            const std::string name = std::string(kFilePrefixes[language]) + m_table->name + ".csv";
            // The first text of a file brings the header with it, so a table without texts yields
            // no file. The key is written without its prefix. When the Chinese text fails, the
            // English row is already in, but Build writes nothing after a failure.
            files.try_emplace(name, "STRID,LAN\n").first->second += CsvField(key) + "," + CsvField(text) + "\n";
        }
        return true;
    }

    const Table* m_table = nullptr;
    Values m_keys;
};

}  // namespace

std::map<fs::path, std::string> LanguageTables(const fs::path& folder) {
    Gatherer gatherer;
    for (const fs::path& file : FilesBelow(folder)) gatherer.Read(file);
    return std::move(gatherer.files);
}

}  // namespace art
