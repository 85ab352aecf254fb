#pragma once

namespace localserver {

// Holds the tables and settings against each other, those of the client and of the servers alike: the log names each id
// that no table has, and each setting that is neither a number nor a formula. The servers do this when they start, so
// that the phone need not.
void CheckAssets();

}  // namespace localserver
