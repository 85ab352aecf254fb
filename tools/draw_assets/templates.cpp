/*
 * Expands SVG templates with placeholders, conditions, loops and includes into plain SVG. The
 * constructor loads the palette and parses the template files once; each Draw then runs a fresh
 * Expansion, so ids and output start anew with every order. Inside it, Place sets up the values of
 * one use and Children walks the nodes, coming back to itself through Element and Repeat and to
 * Place through Include, while the output gathers in m_body. Faults are not thrown: the methods
 * ask HasFailed and wind down with filler values.
 */
#include "tools/draw_assets/templates.h"

#include <algorithm>
#include <cmath>
#include <set>

namespace art {
namespace {

// An order starts at depth 0 and each include adds one, so depth 25 is the first refused. Without
// a limit, a template that includes itself unconditionally would recurse until the stack ran out.
constexpr int kDeepestInclude = 24;
const std::set<std::string_view> kColourAttributes = {"fill", "stroke", "stop-color", "flood-color"};

// The parser has already decoded entities, so they must be encoded again on the way out. An
// apostrophe may stay, because Element puts attribute values in double quotes.
std::string Escaped(std::string_view text) {
    std::string escaped;
    for (char c : text) escaped += c == '<' ? "&lt;" : c == '&' ? "&amp;" : c == '"' ? "&quot;" : std::string(1, c);
    return escaped;
}

// Both counts are compared: for two numbers, "3 x" has too few numbers and "3 4 x" too many words.
std::vector<double> Numbers(const std::string& text, size_t count, const std::string& where) {
    std::vector<double> numbers;
    const std::vector<std::string> words = Split(text, ' ');
    for (const std::string& word : words) {
        if (const auto number = ToNumber(word)) numbers.push_back(*number);
    }
    if ((numbers.size() != count || words.size() != count) && !HasFailed()) {
        Fail(where, "\"" + text + "\" should be " + (count == 1 ? "a number" : std::to_string(count) + " numbers"));
    }
    // After a fault the list still has the promised length, so callers can index it; the filler is
    // 1 because Place divides by such numbers.
    numbers.resize(count, 1);
    return numbers;
}

}  // namespace

// Turns one order into plain SVG. It stops at the first fault, which would only breed others.
class Templates::Expansion {
public:
    explicit Expansion(const Templates& templates) : m_templates(templates) {}

    Drawing Run(const Order& order) {
        Drawing drawing;
        // This must come first: it fills m_body and m_definitions, and the definitions stand
        // before the body in the text although they are complete only after the walk.
        drawing.centre = Place(order, 0);
        drawing.svg = "<svg xmlns='http://www.w3.org/2000/svg' width='" + ToText(order.width) + "' height='" +
                      ToText(order.height) + "' viewBox='0 0 " + ToText(order.width) + " " + ToText(order.height) +
                      "' preserveAspectRatio='none' stroke-linejoin='round' stroke-linecap='round' font-family='Noto "
                      "Sans CJK SC' "
                      "font-weight='bold'><defs>" +
                      m_definitions.Svg() + "</defs>" + m_body + "</svg>";
        return drawing;
    }

private:
    // One use of a template.
    struct Use {
        const Template& source;
        std::string idPrefix;  // keeps its ids different from those of other uses
        int depth;
        Scope scope;

        std::string Where(pugi::xml_node node) const { return source.Where(node.offset_debug()); }
        // After a fault nothing more is evaluated, so one mistake isn't reported again by every
        // text that follows.
        std::string Filled(pugi::xml_node node, const char* text) const {
            return HasFailed() ? "" : Fill(text, scope, Where(node));
        }
        // The fallback is filled like a written attribute, so it may be a formula such as "{w}".
        double Number(pugi::xml_node node, const char* name, const char* fallback) const {
            return Numbers(Filled(node, node.attribute(name).as_string(fallback)), 1, Where(node))[0];
        }
    };

    // Draws the template at the origin and answers its centre.
    std::vector<int> Place(const Order& order, int depth) {
        // Faults are reported before the HasFailed check, so the code below can rely on a found
        // template and a permitted depth.
        const auto found = m_templates.m_templates.find(order.name);
        if (found == m_templates.m_templates.end()) Fail(order.where, "unknown template \"" + order.name + "\"");
        if (depth > kDeepestInclude) Fail(order.where, "\"" + order.name + "\" includes itself");
        if (HasFailed()) return {};

        const pugi::xml_node root = found->second.document.document_element();
        Use use{
            found->second, "u" + std::to_string(++m_uses) + "-", depth, {{}, &m_templates.m_palette, &m_definitions}};
        // A box gives the template its own units. With box "100 50" and an order of 200 by 50, it
        // sees w=100 and h=50 and is scaled by 2 and 1. Without a box it sees the ordered size and
        // the scale is 1.
        std::vector<double> box = {order.width, order.height};
        if (root.attribute("box")) box = Numbers(root.attribute("box").value(), 2, use.Where(root));
        use.scope.values = {{"w", ToText(box[0])}, {"h", ToText(box[1])}};
        Bind(order, root, use);

        const double scale[] = {order.width / box[0], order.height / box[1]};
        m_body += "<g transform='scale(" + ToText(scale[0]) + " " + ToText(scale[1]) + ")'>";
        Children(root, use);
        m_body += "</g>";

        std::vector<int> centre;
        const std::string text = use.scope.values["centre"];
        // The centre is reported for the outermost template alone; included ones lie in the
        // coordinates of their includer.
        if (depth > 0 || !IsTrue(text)) return centre;
        for (double number : Numbers(text, 4, order.where)) {
            // The size so far alternates between even and odd, so x and width take the horizontal
            // scale, y and height the vertical one. With scales 2 and 1, "10 10 80 30" becomes 20,
            // 10, 160, 30.
            centre.push_back(static_cast<int>(std::lround(number * scale[centre.size() % 2])));
        }
        return centre;
    }

    // In the template's order, so that a default can build on the parameters before it.
    static void Bind(const Order& order, pugi::xml_node root, Use& use) {
        // All given parameters go in before any default is filled, so a default may also use a
        // given one that the template lists later. "centre" is accepted even if the template
        // doesn't list it.
        for (const auto& [name, value] : order.parameters) {
            if (name != "centre" && !root.attribute(name.c_str())) {
                Fail(order.where, "template \"" + order.name + "\" has no parameter \"" + name + "\"");
            }
            use.scope.values[name] = value;
        }
        for (pugi::xml_attribute parameter : root.attributes()) {
            if (order.parameters.count(parameter.name())) continue;
            const auto offer = order.offers.find(parameter.name());
            // An offer replaces the default but yields to a parameter. Offers are looked up by the
            // template's own names, so unknown ones are passed over silently.
            const std::string value = offer != order.offers.end() ? offer->second : use.Filled(root, parameter.value());
            use.scope.values[parameter.name()] = value;
        }
    }

    // All nodes of one use share its scope, so a value set by "let" or "repeat" stays visible to
    // later nodes, even outside the parent element.
    void Children(pugi::xml_node parent, Use& use) {
        for (pugi::xml_node node : parent.children()) {
            if (HasFailed()) return;
            const std::string_view tag = node.name();
            const pugi::xml_attribute condition = node.attribute("if");
            if (condition && !IsTrue(use.Filled(node, condition.value()))) continue;

            // Comments and declarations are dropped by pugixml's default parsing, so what is no
            // element here is text.
            if (node.type() != pugi::node_element) {
                m_body += Escaped(use.Filled(node, node.value()));
            } else if (tag == "let") {
                Let(node, use);
            } else if (tag == "repeat") {
                Repeat(node, use);
            } else if (tag == "include") {
                Include(node, use);
            } else {
                Element(node, use);
            }
        }
    }

    // Attributes are stored one by one, so each can build on those before it and on the old value
    // of its own name.
    static void Let(pugi::xml_node node, Use& use) {
        for (pugi::xml_attribute attribute : node.attributes()) {
            const std::string value = use.Filled(node, attribute.value());
            use.scope.values[attribute.name()] = value;
        }
    }

    void Repeat(pugi::xml_node node, Use& use) {
        const double count = use.Number(node, "count", "");
        // A count of 2.5 gives two rounds, and zero or less gives none. The variable is set anew
        // each round and keeps its last value afterwards.
        for (int i = 1; i <= count; ++i) {
            use.scope.values[node.attribute("as").as_string("i")] = std::to_string(i);
            Children(node, use);
        }
    }

    void Include(pugi::xml_node node, const Use& use) {
        Order order;
        order.where = use.Where(node);
        order.name = use.Filled(node, node.attribute("template").value());
        order.width = use.Number(node, "w", "{w}");
        order.height = use.Number(node, "h", "{h}");
        static const std::set<std::string_view> kOwn = {"template", "x", "y", "w", "h", "transform", "if"};
        // The remaining attributes are evaluated in the includer's scope and become parameters,
        // which Bind refuses if the template lacks them. The included template sees none of the
        // includer's other values.
        for (pugi::xml_attribute attribute : node.attributes()) {
            if (!kOwn.count(attribute.name())) order.parameters[attribute.name()] = use.Filled(node, attribute.value());
        }
        // SVG applies the rightmost transform first: the picture is moved to x and y, then the
        // given transform acts around the includer's origin.
        m_body += "<g transform='" + use.Filled(node, node.attribute("transform").value()) + " translate(" +
                  ToText(use.Number(node, "x", "0")) + " " + ToText(use.Number(node, "y", "0")) + ")'>";
        // A fault may have left the name empty, which Place would report as a second, misleading
        // one.
        if (!HasFailed()) Place(order, use.depth + 1);
        m_body += "</g>";
    }

    void Element(pugi::xml_node node, Use& use) {
        m_body.append("<").append(node.name());
        for (pugi::xml_attribute attribute : node.attributes()) {
            const std::string name = attribute.name();
            if (name == "if") continue;
            std::string text = attribute.value();
            // Prefixes go in before filling: in use 3, "url(#a)" becomes "url(#u3-a)". A reference
            // that only appears through filling keeps its id, since it may point outside this use.
            if (name == "id") text.insert(0, use.idPrefix);
            if (name == "href" || text.rfind("url(#", 0) == 0) text.insert(text.find('#') + 1, use.idPrefix);
            text = use.Filled(node, text.c_str());
            if (kColourAttributes.count(name)) text = Paint(text, use.Where(node));
            m_body += " " + name + "=\"" + Escaped(text) + "\"";
        }
        m_body += ">";
        Children(node, use);
        m_body.append("</").append(node.name()).append(">");
    }

    // Colour names come from the palette alone. Otherwise "none" and texts with a "#" pass, which
    // covers hex colours and "url(#...)".
    std::string Paint(const std::string& text, const std::string& where) const {
        const auto named = m_templates.m_palette.find(text);
        if (named != m_templates.m_palette.end()) return named->second;
        if (text != "none" && text.find('#') == text.npos && !HasFailed()) Fail(where, "\"" + text + "\" is no colour");
        return text;
    }

    const Templates& m_templates;
    Definitions m_definitions;
    std::string m_body;
    int m_uses = 0;
};

Templates::Templates(const fs::path& folder) {
    ReadPalette(folder / "palette.txt");
    for (const fs::path& path : FilesBelow(folder / "templates")) {
        if (path.extension() != ".svg") continue;
        // The key is the path below the folder without its ending: "templates/ui/button.svg" is
        // ordered as "ui/button". The document can't be copied, so it is parsed in its place in
        // the map.
        ReadTemplate(path, m_templates[path.lexically_relative(folder / "templates").replace_extension()]);
    }
}

Drawing Templates::Draw(const Order& order) const {
    return Expansion(*this).Run(order);
}

void Templates::ReadPalette(const fs::path& path) {
    for (const Line& line : ReadLines(path)) {
        if (line.words.size() != 2) {
            // The value is filled with the palette read so far, so a colour can refer to those
            // above it. On a duplicate, the first one stays.
            Fail(line.where, "a colour is a name and a value");
        } else if (!m_palette.emplace(line.words[0], Fill(line.words[1], {{}, &m_palette}, line.where)).second) {
            Fail(line.where, "duplicate colour \"" + line.words[0] + "\"");
        }
    }
}

void Templates::ReadTemplate(const fs::path& path, Template& into) {
    // An unreadable file counts as empty, which the parser refuses, so it is still reported.
    const std::string text = ReadFile(path).value_or("");
    into.path = path;
    into.lineStarts = {0};
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '\n') into.lineStarts.push_back(i + 1);
    }
    const pugi::xml_parse_result result = into.document.load_string(text.c_str());
    if (!result) Fail(into.Where(result.offset), result.description());
}

std::string Templates::Template::Where(ptrdiff_t offset) const {
    const auto next = std::upper_bound(lineStarts.begin(), lineStarts.end(), offset);
    return path + ":" + std::to_string(next - lineStarts.begin());
}

}  // namespace art
