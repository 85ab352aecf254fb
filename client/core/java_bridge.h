#pragma once

#include <functional>
#include <string>

#include "platform/java/java_part.h"

// What the game asks of the app's Java part. None of it needs a running client.

constexpr int kDialogNegative = 1;
constexpr int kDialogPositive = 2;

// Of several open dialogs the newest is answered first.
void ShowSysDialog(const std::string& title, const std::string& message, const std::string& negative,
                   const std::string& positive, std::function<void(int answer)> callback);
void ShortText(const std::string& text);
void DoVerDownload(const std::string& address);
void DoOpenUrl(const std::string& address);
void StartBaiDu();
void requestBaiDuLocation();
void playVideo(const std::string& file);  // a missing one has finished at once

// Receives the events of the Java part while it exists. Dialogs that are still open at its end stay unanswered. Only
// one may exist at a time.
class CJavaBridge : private platform::JavaListener {
public:
    CJavaBridge();
    ~CJavaBridge() override;

private:
    void OnNegative() override;
    void OnPositive() override;
    void playFinish() override;
    void UpdateBaiDu(double latitude, double longitude) override;
    void setVersionName(const std::string& name) override;
};
