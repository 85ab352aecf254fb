#pragma once

#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class PropertyList;

// A value in a property list, or a placeholder for a missing one. It becomes invalid when its list is gone.
//
// Reading a missing value or one of the wrong kind marks the list as failed and gives nothing or 0. So a loader checks
// the optional values, reads everything else without checks and asks the list once at the end.
class Property {
public:
    explicit operator bool() const { return !m_node.empty(); }
    Property operator[](std::string_view key) const;  // missing as well when this one is
    std::vector<Property> Members() const;            // for a dictionary
    std::vector<Property> Items() const;              // for an array
    const std::string& Key() const { return m_key; }

    std::string Text() const;
    int Integer() const;
    float Number() const;

    // Logs the list's first fault with the path to this value.
    void Fail(const std::string& why) const;

private:
    friend class PropertyList;
    Property(PropertyList& list, pugi::xml_node node, std::string path, std::string key);

    Property Below(pugi::xml_node node, std::string key) const;
    bool Is(std::string_view kind) const;

    PropertyList* m_list;
    pugi::xml_node m_node;
    std::string m_path;
    std::string m_key;
};

// Reads an XML property list from the search paths. A missing or damaged one is logged.
class PropertyList {
public:
    explicit PropertyList(std::string name);

    Property Root();
    bool IsGood() const { return m_good; }

private:
    friend class Property;
    void Fail(const std::string& why);

    const std::string m_name;
    pugi::xml_document m_document;
    bool m_good = true;
};

}  // namespace engine
