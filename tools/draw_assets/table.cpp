/*
 * Turns a table's lines into products with drawn frames. TableReader goes through the lines with a
 * scope of named values: headings begin a product, "set" changes the scope, "rows" reads another
 * file in place, and other lines become one or more frames, drawn through the templates. The
 * current heading and the products are shared by all nested files, while the scope is passed by
 * value, so what a nested file sets ends with it. The loops stop once the run has failed, and the
 * caller must then not use the products.
 */
#include "tools/draw_assets/table.h"

#include <algorithm>
#include <cmath>

namespace art {
namespace {

constexpr int kDeepestRows = 8;

struct Heading {
    std::string_view word;
    Product::Kind kind;
    // These names are also the only ones that Begin accepts after such a heading.
    Values settings;  // with their defaults
};

const Heading kHeadings[] = {
    {"sheet", Product::kSheet, {}},
    {"animation", Product::kAnimation, {{"delay", "0.05"}}},
    {"pictures", Product::kPicture, {}},
    {"strip", Product::kStrip, {}},
    {"font", Product::kFont, {{"spacing", "0"}}},
};

using Assignments = std::vector<std::pair<std::string, std::string>>;

// Splits at the first "=", so "a=b=c" gives "a" the value "b=c". A word without one is reported
// and left out.
Assignments AssignmentsFrom(const Line& line, size_t first) {
    Assignments assignments;
    for (size_t i = first; i < line.words.size(); ++i) {
        const std::string& word = line.words[i];
        const size_t sign = word.find('=');
        if (sign == word.npos) {
            Fail(line.where, "\"" + word + "\" should be name=value");
        } else {
            assignments.emplace_back(word.substr(0, sign), word.substr(sign + 1));
        }
    }
    return assignments;
}

// Answers 0 for whatever is no number from 1 to 9999, which callers treat as a fault. Fractions
// are rounded: "2.5" gives 3.
int ToCount(const std::string& text) {
    const double number = ToNumber(text).value_or(0);
    return number >= 1 && number <= 9999 ? static_cast<int>(std::lround(number)) : 0;
}

// Reads a table from the top, up to its first fault.
class TableReader {
public:
    explicit TableReader(const Templates& templates) : m_templates(templates) {}

    std::vector<Product> Read(const fs::path& path) {
        ReadRows(path, {{}, &m_templates.Palette()}, 0);
        for (const Product& product : m_products) {
            // After another fault, frames may be missing just because reading stopped, so this is
            // not reported on top.
            if (product.frames.empty() && !HasFailed()) Fail(product.where, "no frames follow");
        }
        return std::move(m_products);
    }

private:
    void ReadRows(const fs::path& path, Scope scope, int depth) {
        for (const Line& line : ReadLines(path)) {
            if (HasFailed()) return;
            const std::string& word = line.words[0];
            const auto* heading = std::find_if(std::begin(kHeadings), std::end(kHeadings),
                                               [&](const Heading& known) { return known.word == word; });
            if (line.words.size() < 2) {
                Fail(line.where, "the line is incomplete");
            } else if (heading != std::end(kHeadings)) {
                Begin(*heading, line, scope);
            } else if (word == "set") {
                // Holds for the lines below, up to the end of this file.
                scope = With(scope, line, 1);
            } else if (word == "rows") {
                // The path is relative to the file that names it, not to the first table.
                const fs::path rows = path.parent_path() / Fill(line.words[1], scope, line.where);
                // The limit on depth is what ends a file that reads itself, directly or through
                // others.
                if (depth < kDeepestRows && fs::is_regular_file(rows)) {
                    ReadRows(rows, With(scope, line, 2), depth + 1);
                } else {
                    Fail(line.where, rows.string() + " is missing or reads itself");
                }
            } else {
                AddFrames(line, scope);
            }
        }
    }

    // Works on its own copy of the scope, from left to right, so a value can use the names set
    // before it on the same line.
    static Scope With(Scope scope, const Line& line, size_t first) {
        for (const auto& [name, text] : AssignmentsFrom(line, first)) {
            const std::string value = Fill(text, scope, line.where);
            scope.values[name] = value;
        }
        return scope;
    }

    void Begin(const Heading& heading, const Line& line, const Scope& scope) {
        m_heading = Product{heading.kind, line.where, Fill(line.words[1], scope, line.where), heading.settings, {}};
        for (const auto& [name, text] : AssignmentsFrom(line, 2)) {
            const std::string value = Fill(text, scope, line.where);
            if (!heading.settings.count(name)) Fail(line.where, "unknown setting \"" + name + "\"");
            if (!ToNumber(value)) Fail(line.where, "\"" + value + "\" should be a number");
            m_heading->settings[name] = value;
        }
        // Pictures wait, because AddFrame makes a product of each frame. For the other kinds the
        // product is added now, and the frames that follow go into the last one.
        if (heading.kind != Product::kPicture) m_products.push_back(*m_heading);
    }

    void AddFrames(const Line& line, const Scope& table) {
        if (!m_heading || line.words.size() < 3) {
            Fail(line.where, "a frame is a name, a template and a size, below a heading such as \"sheet\"");
            return;
        }
        // Looking at the first character is possible because ReadLines gives no empty words.
        const bool counted = line.words.size() > 3 && line.words[3][0] == '*';
        const Assignments assignments = AssignmentsFrom(line, counted ? 4 : 3);
        const size_t templates = Split(line.words[1], '|').size();
        // Without "*" the longest list decides: the templates a|b with colour=1|2|3 make three
        // frames, with a, b, a and 1, 2, 3. A given count stands, and lists are repeated or cut to
        // fit it.
        size_t count = counted ? ToCount(Fill(line.words[3].substr(1), table, line.where)) : templates;
        // Split gives at least one piece, so only a written count can be 0, and then the fourth
        // word exists.
        if (count == 0) Fail(line.where, "\"" + line.words[3] + "\" is no count");
        for (const auto& assignment : assignments) {
            if (!counted) count = std::max(count, Split(assignment.second, '|').size());
        }

        for (size_t i = 0; i < count && !HasFailed(); ++i) {
            Scope scope = table;
            scope.values["n"] = ToText(i + 1);
            scope.values["count"] = ToText(count);
            // Runs evenly from 0 to 1: five frames get 0, 0.25, 0.5, 0.75 and 1. A single frame
            // gets 0, as the division would be by zero.
            scope.values["t"] = ToText(count > 1 ? i / (count - 1.0) : 0);
            // The order receives the table's values without n, count, t and the line's own
            // assignments; the latter go in as parameters.
            Order order{line.where, {}, 0, 0, {}, table.values};
            for (const auto& [name, text] : assignments) {
                const std::vector<std::string> variants = Split(text, '|');
                order.parameters[name] = Fill(variants[i % variants.size()], scope, line.where);
                // Lets later assignments on the line use this one, as well as the frame's name,
                // size and template.
                scope.values[name] = order.parameters[name];
            }
            AddFrame(line, scope, order);
        }
    }

    void AddFrame(const Line& line, const Scope& scope, Order& order) {
        const std::vector<std::string> size = Split(Fill(line.words[2], scope, line.where), 'x');
        // Split gives at least one piece, so both ends can be read before the number of pieces is
        // checked. "80" and "1x2x3" are refused below.
        Frame frame{line.where, Fill(line.words[0], scope, line.where), ToCount(size[0]), ToCount(size.back()), {}};
        if (size.size() != 2 || !frame.width || !frame.height) {
            Fail(line.where, "\"" + line.words[2] + "\" should be a size such as 80x40");
            return;
        }
        const std::vector<std::string> variants = Split(line.words[1], '|');
        order.name = Fill(variants[(ToCount(scope.values.at("n")) - 1) % variants.size()], scope, line.where);
        order.width = frame.width;
        order.height = frame.height;
        frame.drawing = m_templates.Draw(order);
        if (HasFailed()) {
            // Adds the table's line and the frame's name to the fault that drawing has already
            // reported.
            Fail(line.where, "cannot draw \"" + frame.name + "\"");
            return;
        }

        const std::vector<int>& centre = frame.drawing.centre;
        // The centre is x, y, width and height, or empty. It must cover at least one pixel and
        // stay inside: 10, 10, 20, 20 fits a frame of 30x30, but not one 29 wide.
        if (!centre.empty() && (std::min(centre[0], centre[1]) < 0 || std::min(centre[2], centre[3]) < 1 ||
                                centre[0] + centre[2] > frame.width || centre[1] + centre[3] > frame.height)) {
            Fail(line.where, "the frame is too small for its centre");
        }
        if (m_heading->kind == Product::kPicture) {
            m_products.push_back({Product::kPicture, line.where, m_heading->path / frame.name, {}, {}});
        }
        // The last product is the right one in both cases: the one from the heading, or the
        // picture just added.
        std::vector<Frame>& frames = m_products.back().frames;
        for (const Frame& other : frames) {
            if (other.name == frame.name)
                Fail(line.where, "duplicate frame \"" + frame.name + "\", see " + other.where);
        }
        frames.push_back(std::move(frame));
    }

    const Templates& m_templates;
    std::optional<Product> m_heading;  // the last one read, without frames
    std::vector<Product> m_products;
};

}  // namespace

// A new reader for each table, so no heading or product carries over from one to the next.
std::vector<Product> ReadTable(const fs::path& path, const Templates& templates) {
    return TableReader(templates).Read(path);
}

}  // namespace art
