/*
 * Passes the game's requests to the Java part by method name and brings its events back. Dialog
 * callbacks wait in a list here, since an answer says only which button was pressed. Events meant
 * for the client are dropped while there is no App.
 */
#include "client/core/java_bridge.h"

#include <vector>

#include "client/core/game_client.h"
#include "common/data/script_config.h"
#include "engine/services/files.h"
#include "engine/services/system_log.h"

using platform::CallJava;

namespace {

std::vector<std::function<void(int)>> g_openDialogs;  // their callbacks, the newest last

// The callback is off the list before it runs, since it may open the next dialog.
void AnswerDialog(int answer) {
    // An answer with no callback waiting is ignored. With dialogs A and B opened in that order,
    // the first answer goes to B, the next to A.
    if (g_openDialogs.empty()) return;
    const std::function<void(int)> callback = std::move(g_openDialogs.back());
    g_openDialogs.pop_back();
    if (callback) callback(answer);
}

void FinishVideo() {
    if (App()) App()->PlayFinish();
}

}  // namespace

void ShowSysDialog(const std::string& title, const std::string& message, const std::string& negative,
                   const std::string& positive, std::function<void(int)> callback) {
    // Stored before the call, so an answer that comes during it finds its callback. An empty
    // callback is stored too, which keeps the list in step with the dialogs.
    g_openDialogs.push_back(std::move(callback));
    CallJava("ShowSysDialog", {title, message, negative, positive});
}

void ShortText(const std::string& text) {
    CallJava("ShortText", {text});
}

void DoVerDownload(const std::string& address) {
    CallJava("DoVerDownload", {address});
}

void DoOpenUrl(const std::string& address) {
    CallJava("DoOpenUrl", {address});
}

void StartBaiDu() {
    CallJava("StartBaiDu");
}

void requestBaiDuLocation() {
    CallJava("requestBaiDuLocation");
}

void playVideo(const std::string& file) {
    const std::string path = engine::FullPath(file);
    // An unfound file counts as finished, so whatever waits for the video's end still goes on.
    if (path.empty()) return FinishVideo();
    CallJava("playVideo", {path});
}

CJavaBridge::CJavaBridge() {
    platform::SetJavaListener(this);
}

CJavaBridge::~CJavaBridge() {
    platform::SetJavaListener(nullptr);
    // Dropping the callbacks keeps a later bridge from running those of old dialogs.
    g_openDialogs.clear();
}

void CJavaBridge::OnNegative() {
    AnswerDialog(kDialogNegative);
}

void CJavaBridge::OnPositive() {
    AnswerDialog(kDialogPositive);
}

void CJavaBridge::playFinish() {
    FinishVideo();
}

void CJavaBridge::UpdateBaiDu(double latitude, double longitude) {
    if (App()) App()->Location().UpdateBaiDu(latitude, longitude);
}

void CJavaBridge::setVersionName(const std::string& name) {
    engine::SystemLog("versionName = %s", name.c_str());
    // An empty name leaves the version that was set before.
    if (!name.empty()) CGsCfg::defaultversion = name;
}
