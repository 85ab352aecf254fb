#pragma once

#include <optional>
#include <string>

// The protected store, for the engine's thread. Each secret lies in the writable folder, encrypted with a random key in
// the host's private folder. So a copy of the writable folder reveals nothing.
namespace engine {

// Empty when there is no such secret, when it has been tampered with, or when its key is gone.
std::optional<std::string> Secret(const std::string& name);

// Both write at once and return whether the change is on the disk.
bool SetSecret(const std::string& name, const std::string& secret);
bool RemoveSecret(const std::string& name);

// Called by the engine when it starts and ends.
void OpenSecrets(const std::string& privateFolder);
void CloseSecrets();

}  // namespace engine
