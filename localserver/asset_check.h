#pragma once

namespace localserver {

// Checks the tables and settings of the client and the servers against each other: the log names each id that no table
// has, each sound without a file, and each setting that is neither a number nor a formula. The servers do this when
// they start, so that the phone doesn't have to.
void CheckAssets();

}  // namespace localserver
