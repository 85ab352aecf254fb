#pragma once

#include <string>

// The update folder and its two version files: "basever.qov" names the app version that the folder's contents belong
// to, "subver.qov" the last resource version installed. One thread at a time may change the folder.

constexpr char kBaseVersionFile[] = "basever.qov";
constexpr char kSubVersionFile[] = "subver.qov";

// At launch, before any file of the game is read: makes the folder, completes or takes back an installation that the
// end of the process has cut short, and puts the folder first among the search paths.
void OpenUpdateFolder();

// Deletes the folder's content unless it belongs to this version of the app, and marks it as this version's. True when
// files of an update were deleted: then everything that was read from them, such as the font table and client_user.ini,
// must be read again.
bool MatchUpdateFolderToApp();

bool CheckAndCreateUpdatePath();  // makes the folder and writes the base version
bool WipeUpdateFolder();

std::string GetLocalSubVersion();  // empty when nothing is installed
bool SetLocalSubVersion(const std::string& version);

void NoteClientVersion();          // the client is about to read its files
bool IsClientOfLocalSubVersion();  // false when another game has installed an update since

// The text in the corner of launcher and login panel: the caption, then the resource version or, without one, the
// app's.
std::string GetVersionText(const std::string& caption);
