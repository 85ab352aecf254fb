#pragma once

#include <memory>
#include <set>
#include <string>

// Reads pictures on another thread before they are shown, so that the frame that shows them first does not wait. It
// keeps them as long as it lives. A picture that is missing, or late, does no harm: it is then read when it is shown.
//
//     m_pictures.Read("res/font/hurt_number.png");
//     m_pictures.ReadLater(engine::SheetTextureFile("res/plist/story.plist"));
class CPicturesAhead {
public:
    CPicturesAhead();
    ~CPicturesAhead();

    // Asking twice for a picture is asking once, for the sooner time.
    void Read(const std::string& file);
    // When those above have come, and one at a time: what others want meanwhile waits for one picture at most.
    void ReadLater(const std::string& file);

    bool IsDone() const;

private:
    struct SState;

    std::set<std::string> m_files;
    const std::shared_ptr<SState> m_state;  // pictures under way know it weakly
};
