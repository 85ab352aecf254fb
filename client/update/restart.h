#pragma once

// boot/restart.cpp implements these functions: the updater may not include the start-up, which lies above it.

// Calls InitApp with the current files, whatever has been read before. If the client doesn't start with an update, the
// update is deleted and the app's own files are tried. The updater is a part of the client, so no later update could
// repair this.
bool InitAppFromNewestFiles();

// Ends the client and starts it in that way. The launcher takes over when that fails. Don't call it from the client's
// own code.
void RestartAfterUpdate();

// Whether updating has led nowhere: to several restarts in a row, or to a client that did not start.
bool AreUpdatesInVain();
void ForgetUpdateRestarts();
