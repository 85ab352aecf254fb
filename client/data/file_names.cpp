/*
 * Joins folder, bare name and extension into the paths of models and effects, without looking
 * whether the file exists. The model "wolf" has res/npc/wolf.json and res/npc/wolf.atlas as a
 * pair, and res/npc/wolf.png as its picture.
 */
#include "client/data/file_names.h"

#include "engine/services/files.h"

namespace {

std::string NpcFile(const std::string& name, const char* extension) {
    return "res/npc/" + name + extension;
}

}  // namespace

std::string GetUpdatePath() {
    return engine::WritableFolder() + "Resource";
}

std::string GetNpcFileName(const std::string& name) {
    return NpcFile(name, ".ExportJson");
}

void GetNpcFileNames(const std::string& name, std::string& json, std::string& atlas) {
    json = NpcFile(name, ".json");
    atlas = NpcFile(name, ".atlas");
}

std::string GetNpcSprite(const std::string& name) {
    return NpcFile(name, ".png");
}

std::string GetTeXiaoName(const std::string& name) {
    return "res/texiao/" + name + ".ExportJson";
}
