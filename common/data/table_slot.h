#pragma once

#include "common/data/res_table.h"

// The storage of a table that is private to its file, for a list that loads and frees tables of all types.
struct STableSlot {
    bool (*load)(const char* file, ETexts texts, const char* error);
    void (*unload)();
};

template <auto& place>
constexpr STableSlot SlotOf() {
    return {[](const char* file, ETexts texts, const char* error) { return LoadTable(place, file, texts, error); },
            [] { place.reset(); }};
}

// An entry of such a list.
struct STableFile {
    const char* file;
    const STableSlot& slot;
    ETexts texts;
    const char* error = nullptr;  // replaces "open FILE error"
};

// Stops at the first failure. The tables before it stay loaded.
template <class Files>
bool LoadTables(const Files& files) {
    for (const STableFile& table : files) {
        if (!table.slot.load(table.file, table.texts, table.error)) return false;
    }
    return true;
}

template <class Files>
void UnloadTables(const Files& files) {
    for (const STableFile& table : files) table.slot.unload();
}
