#pragma once

#include <functional>

#include "client/core/java_bridge.h"
#include "qo_lib/file.h"

// Starts the foundation library and the client. False while one runs, and after a failure, which leaves nothing
// behind: it may be tried again.
bool InitApp();
// Ends both; nothing when they do not run. Never call it from the client's own code or from a callback of it:
// PluginsMgr()->Logout() is for that.
void ExitApp();

// The foundation library without a client, for the launcher; false while a client runs. The next call of any of these
// three ends it, after "beforeEnd" has closed the caller's connections.
bool InitLibraryAlone(std::function<void()> beforeEnd);

// Makes the foundation library read files through the engine's search paths.
class CClientAnsiFile : public qo_lib::QoFile {
public:
    char* GetFileData(const char* name, const char* mode, size_t* size) override;
    std::string GetWritablePath() override;
    std::string GetFullPathForName(const char* name) override;  // empty when there is no such file
};

// What stands before the first client and until after the last: the default file manager, the bridge to the Java
// part, the plug-in manager and the fonts. The program has one; its end ends all of them, and the client.
class CAppServices {
public:
    CAppServices();
    ~CAppServices();
    CAppServices(const CAppServices&) = delete;
    CAppServices& operator=(const CAppServices&) = delete;

private:
    CClientAnsiFile m_files;
    CJavaBridge m_java;
};
