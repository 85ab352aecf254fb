#pragma once

#include <pugixml.hpp>

#include "tools/draw_assets/formula.h"

namespace art {

// A wish for a template's picture, from a table's line or from another template.
struct Order {
    std::string where;
    std::string name;
    double width = 0;
    double height = 0;
    Values parameters;  // the template must know each of them
    Values offers;      // taken where it does
};

struct Drawing {
    std::string svg;
    std::vector<int> centre;  // x, y, width and height of what stretches; empty where the template names none
};

// The palette and the templates of one art folder. Faults in them fail the run.
class Templates {
public:
    explicit Templates(const fs::path& folder);

    const Values& Palette() const { return m_palette; }
    Drawing Draw(const Order& order) const;

private:
    class Expansion;

    struct Template {
        std::string path;
        std::vector<ptrdiff_t> lineStarts;
        pugi::xml_document document;

        std::string Where(ptrdiff_t offset) const;
    };

    void ReadPalette(const fs::path& path);
    void ReadTemplate(const fs::path& path, Template& into);

    Values m_palette;
    std::map<std::string, Template> m_templates;
};

}  // namespace art
