#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "engine/tree/node.h"

namespace qo_lib {
class QoIni;
}

// Small requests to a web server that hold up no frame and need no thread.
//
// A request is an unseen child of its owner, so it proceeds while the owner is on the running scene and ends with it,
// at once and without an answer. Otherwise there is one answer, in a later frame: nothing when the server cannot be
// reached, sends an error page or has not finished after 30 seconds of the library's clock.

void FetchText(engine::Node& owner, const std::string& url, std::function<void(std::optional<std::string>)> onAnswer);
// The size of the file at the address, without fetching it. 0 when the server doesn't tell it.
void FetchSize(engine::Node& owner, const std::string& url, std::function<void(std::optional<uint64_t>)> onAnswer);

// From now on secure servers are checked by the certificates that client_user.ini names, or else by the system's.
void TrustCertificatesOf(const qo_lib::QoIni& user);

bool IsFetching();  // a request is proceeding: a made-up clock must not outrun it
