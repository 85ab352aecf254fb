#pragma once

#include <string>
#include <vector>

// The border to the app's Java part. It is the same on the phone and elsewhere.
namespace platform {

// From any thread: calls the static void method of the bridge class with this name and these strings. Does nothing when
// there is no such method or no Java part. Texts are UTF-8.
void CallJava(const std::string& method, const std::vector<std::string>& texts = {});

// What the Java part tells the game.
class JavaListener {
public:
    virtual ~JavaListener() = default;

    virtual void OnNegative() = 0;  // the answers of a dialog
    virtual void OnPositive() = 0;
    virtual void playFinish() = 0;  // a video has ended
    virtual void UpdateBaiDu(double latitude, double longitude) = 0;
    virtual void setVersionName(const std::string& name) = 0;
};

// Called on the engine's thread. The listener is borrowed until another one, or null, replaces it. Events arrive at the
// start of a frame, in their order; earlier ones have waited, even from before the engine started. So a listener that
// is set in App::onLaunched knows the version before the first scene appears.
void SetJavaListener(JavaListener* listener);

// The rest is for those who provide the Java part: the VM, the recorder, a host on the desktop.

class JavaPart {
public:
    virtual ~JavaPart() = default;
    virtual void Call(const std::string& method, const std::vector<std::string>& texts) = 0;
};

// Borrowed until another one, or null, replaces it. Null also drops the events that nobody has heard yet.
void SetJavaPart(JavaPart* part);
JavaListener& CallsFromJava();  // accepts events for the game's listener from any thread

}  // namespace platform
