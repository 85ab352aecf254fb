#pragma once

#include <optional>
#include <string>

// The protected store, for the engine's thread. Each secret lies in the writable folder, encrypted with a random key
// that lies in the host's private folder: a copy of the writable folder tells nothing.
namespace engine {

// Nothing when there is none, when it has been tampered with or when its key is gone.
std::optional<std::string> Secret(const std::string& name);

// Both write at once, and answer whether the change is on the disk.
bool SetSecret(const std::string& name, const std::string& secret);
bool RemoveSecret(const std::string& name);

// The engine's own calls when it starts and ends.
void OpenSecrets(const std::string& privateFolder);
void CloseSecrets();

}  // namespace engine
