#pragma once

// InitApp from the files as they are now, whatever has been read before. An update with which the client does not start
// is wiped and the app's own files are tried: the updater lives in the client, so no later update could mend it.
bool InitAppFromNewestFiles();

// Ends the client and starts it that way; the launcher takes over when that fails. Not from the client's own code.
void RestartAfterUpdate();

// Whether updating has led nowhere: to several restarts in a row, or to a client that did not start.
bool AreUpdatesInVain();
void ForgetUpdateRestarts();
