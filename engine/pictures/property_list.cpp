/*
 * Reads an XML property list through values that know their path. The typed reads compare the
 * element's name with the expected kind and report a mismatch to the list, which logs the first
 * fault and stays bad from then on. Lookups in missing values give further missing values, so a
 * loader can follow a chain of keys without checks between.
 */
#include "engine/pictures/property_list.h"

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <utility>

#include "engine/services/files.h"
#include "qo_lib/log.h"

namespace engine {

Property::Property(PropertyList& list, pugi::xml_node node, std::string path, std::string key)
    : m_list(&list), m_node(node), m_path(std::move(path)), m_key(std::move(key)) {
}

Property Property::operator[](std::string_view key) const {
    // A missing value is passed over silently, so a chain of optional keys can end in a test. One
    // that exists but is no dictionary fails the list.
    if (*this && Is("dict")) {
        for (const pugi::xml_node name : m_node.children("key")) {
            // A dictionary holds keys and values side by side, so the value is the element after
            // its key. For a repeated key the first one counts here, while Members gives them all.
            if (key == name.child_value()) return Below(name.next_sibling(), std::string(key));
        }
    }
    return Below({}, std::string(key));
}

std::vector<Property> Property::Members() const {
    std::vector<Property> members;
    if (!Is("dict")) return members;
    for (const pugi::xml_node name : m_node.children("key")) {
        members.push_back(Below(name.next_sibling(), name.child_value()));
    }
    return members;
}

std::vector<Property> Property::Items() const {
    std::vector<Property> items;
    if (!Is("array")) return items;
    // The index serves as the key, so a path can read "animations/walk/frames/2".
    for (const pugi::xml_node item : m_node.children()) items.push_back(Below(item, std::to_string(items.size())));
    return items;
}

std::string Property::Text() const {
    return Is("string") ? m_node.child_value() : "";
}

int Property::Integer() const {
    if (!Is("integer")) return 0;
    const std::string_view text = m_node.child_value();
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole text must be used up, so "12px" fails, and so does a number too large for an int.
    if (error == std::errc() && end == text.data() + text.size()) return value;
    Fail("is no whole number");
    return 0;
}

float Property::Number() const {
    // Whole numbers count as numbers too. The name is compared directly because Is would report a
    // fault for a real.
    if (m_node.name() == std::string_view("integer")) return static_cast<float>(Integer());
    if (!Is("real")) return 0;
    const char* text = m_node.child_value();
    char* end = nullptr;
    const float value = std::strtof(text, &end);
    // This refuses empty text, trailing characters, and infinity or NaN, which strtof accepts. A
    // value too large becomes infinite and fails as well.
    if (end != text && *end == '\0' && std::isfinite(value)) return value;
    Fail("is no number");
    return 0;
}

void Property::Fail(const std::string& why) const {
    m_list->Fail((m_path.empty() ? "the root" : m_path) + " " + why);
}

Property Property::Below(pugi::xml_node node, std::string key) const {
    std::string path = m_path.empty() ? key : m_path + "/" + key;
    return {*m_list, node, std::move(path), std::move(key)};
}

bool Property::Is(std::string_view kind) const {
    if (m_node.name() == kind) return true;
    Fail(*this ? "is no " + std::string(kind) : "is missing");
    return false;
}

PropertyList::PropertyList(std::string name) : m_name(std::move(name)) {
    const std::optional<std::string> text = ReadFile(m_name);
    if (!text) {
        Fail("cannot be read");
        // The document stays empty, so the root is a missing value and callers can read on.
        return;
    }
    // Trimming matters for Integer, since from_chars doesn't skip leading spaces.
    const pugi::xml_parse_result result =
        m_document.load_buffer(text->data(), text->size(), pugi::parse_default | pugi::parse_trim_pcdata);
    if (!result) Fail(std::string(result.description()) + " at byte " + std::to_string(result.offset));
}

Property PropertyList::Root() {
    return {*this, m_document.child("plist").first_child(), {}, {}};
}

void PropertyList::Fail(const std::string& why) {
    // The exchange gives true only the first time, so later faults, often mere results of the
    // first, aren't logged.
    if (std::exchange(m_good, false)) qo_lib::qoLog().Error("%s: %s", m_name.c_str(), why.c_str());
}

}  // namespace engine
