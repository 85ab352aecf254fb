#pragma once

#include <string>
#include <vector>

// The border to the app's Java part, the same on the phone and off it.
namespace platform {

// From any thread: calls the static void method of the bridge class that has this name and takes as many strings.
// Nothing happens when there is no such method, or no Java part. Texts are UTF-8.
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

// On the engine's thread. The listener is borrowed until null takes its place. It is called at the start of a frame,
// in the order of arrival; what came before it, even before the engine, has waited. So one that is set in
// App::onLaunched knows the version before the first scene enters.
void SetJavaListener(JavaListener* listener);

// The rest is for those who play the Java part: the VM, the recorder, a host on the desk.

class JavaPart {
public:
    virtual ~JavaPart() = default;
    virtual void Call(const std::string& method, const std::vector<std::string>& texts) = 0;
};

// Borrowed until null takes its place, which also drops what it has said and nobody has heard.
void SetJavaPart(JavaPart* part);
JavaListener& CallsFromJava();  // takes them on any thread, for the game's listener

}  // namespace platform
