#pragma once

#include <filesystem>
#include <string>
#include <string_view>

// How a package's files get into the update folder, all of them or none, whenever the process ends.
//
// They are unpacked into a folder of their own, where the game does not look. Once they are on the disk, renaming that
// folder decides the installation; moving them to their places needs no more room, and the next start can finish it.
// Code that changes the update folder holds a CUpdateLock.

std::filesystem::path PackagePath(const std::string& version);  // for the download; in the update folder, always
bool IsUpdatersOwnName(std::string_view name);                  // of a file or folder directly in the update folder

std::filesystem::path BeginStaging();  // a new, empty folder; an empty path when it cannot be made
void DropStaging();
bool CommitStaging(const std::string& version);  // which is recorded with the files; a failure drops them

bool IsUpdateMoving();  // from the decision until all files are in their places, which takes a moment

// Completes a decided installation, and removes what is left of any other. Where the files cannot be moved it wipes
// the update folder and answers false: the app's own files always make a game, half an update may not.
bool FinishStagedUpdate();
