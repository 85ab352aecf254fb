/*
 * Keeps the tables that map class names and numbers to factories, and answers type questions by
 * walking the chain of base records. The records fill the tables while static objects are
 * constructed, so objects can be created by name or number afterwards.
 */
#include "qo_lib/object.h"

#include <cstring>
#include <map>
#include <string_view>

#include "qo_lib/event.h"

namespace qo_lib {
namespace {

// Created by the first record, in whatever file it is, and never destroyed, because objects may be created at exit.
std::map<std::string_view, SRunTimeClass::Factory>& FactoriesByName() {
    static auto& factories = *new std::map<std::string_view, SRunTimeClass::Factory>;
    return factories;
}

std::map<uint32_t, SRunTimeClass::Factory>& FactoriesById() {
    static auto& factories = *new std::map<uint32_t, SRunTimeClass::Factory>;
    return factories;
}

}  // namespace

const SRunTimeClass QoObject::classQoObject("QoObject", nullptr, nullptr, 0);

SRunTimeClass::SRunTimeClass(const char* className, const SRunTimeClass* baseClass, Factory createSelf,
                             uint32_t classId)
    : base(baseClass), factory(createSelf), id(classId), name(className) {
    // Abstract classes have a record for IsKindOf but can't be found by name.
    if (!factory) return;
    // The key refers to the caller's text without copying it, so the name must live as long as the
    // table; the macros pass literals.
    FactoriesByName()[name] = factory;
    if (id != 0) FactoriesById()[id] = factory;
}

std::unique_ptr<QoObject> SRunTimeClass::CreateObject() const {
    return factory ? factory() : nullptr;
}

std::unique_ptr<QoObject> QoObject::CreateObject(const char* className) {
    const auto found = FactoriesByName().find(className);
    return found != FactoriesByName().end() ? found->second() : nullptr;
}

std::unique_ptr<QoObject> QoObject::CreateObject(uint32_t classId) {
    const auto found = FactoriesById().find(classId);
    return found != FactoriesById().end() ? found->second() : nullptr;
}

QoObject::~QoObject() {
    // Without this, the events would keep handlers of an object that no longer exists.
    for (const EventLink& link : m_events) link.event->DelForId(link.handler);
}

// Walks from the object's own class up to QoObject, so a base's name matches too.
bool QoObject::IsKindOf(const char* className) const {
    for (const SRunTimeClass* type = &GetRunTimeClassType(); type; type = type->base) {
        if (std::strcmp(type->name, className) == 0) return true;
    }
    return false;
}

bool QoObject::IsKindOf(const SRunTimeClass& wanted) const {
    for (const SRunTimeClass* type = &GetRunTimeClassType(); type; type = type->base) {
        if (type == &wanted) return true;
    }
    return false;
}

}  // namespace qo_lib
