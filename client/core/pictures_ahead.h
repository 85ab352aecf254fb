#pragma once

#include <memory>
#include <set>
#include <string>

// Reads pictures on another thread before they are shown, so that the first frame with them doesn't have to wait. It
// keeps them while it exists. A missing or late picture does no harm: it is then read when it is shown.
//
//     m_pictures.Read("res/font/hurt_number.png");
//     m_pictures.ReadLater(engine::SheetTextureFile("res/plist/story.plist"));
class CPicturesAhead {
public:
    CPicturesAhead();
    ~CPicturesAhead();

    // A picture is read only once. Read also hurries one that ReadLater has requested.
    void Read(const std::string& file);
    // Read after those above, and one at a time, so that other requests wait for one picture at most.
    void ReadLater(const std::string& file);

    bool IsDone() const;

private:
    struct SState;

    std::set<std::string> m_files;
    const std::shared_ptr<SState> m_state;  // pictures that are still being read hold it weakly
};
