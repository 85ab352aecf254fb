/*
 * Keeps the last login between runs: server id and account in the settings, the password in the
 * protected store. Reading first moves an old password over and then, without the marker flag,
 * writes an empty login, so the values are read only after both steps.
 */
#include "client/stages/start/saved_login.h"

#include "client/core/server_areas.h"
#include "engine/services/secrets.h"
#include "engine/services/settings.h"

using namespace engine;

namespace {

constexpr char kHasLoginKey[] = "LocalXml";
constexpr char kAccountKey[] = "Account";
constexpr char kPasswordKey[] = "Password";

// Where the store fails, the player types it once more.
void ProtectOldPassword() {
    if (!Settings().Has(kPasswordKey)) return;
    SetSecret(kPasswordKey, Settings().Text(kPasswordKey));
    Settings().Remove(kPasswordKey);
    Settings().Flush();
}

}  // namespace

SSavedLogin ReadLocalLoginData() {
    ProtectOldPassword();
    if (!Settings().Flag(kHasLoginKey)) WriteLocalLoginData({});
    return {GetServerRecord(), Settings().Text(kAccountKey), Secret(kPasswordKey).value_or("")};
}

void WriteLocalLoginData(const SSavedLogin& login) {
    // Spares the store a write when nothing has changed. A missing entry differs even from an
    // empty password, so the first save creates it.
    if (Secret(kPasswordKey) != login.password) SetSecret(kPasswordKey, login.password);
    Settings().SetFlag(kHasLoginKey, true);
    Settings().SetInteger(kServerRecordKey, login.serverId);
    Settings().SetText(kAccountKey, login.account);
    Settings().Flush();
}
