/*
 * Starts background reads of pictures and holds the results in a shared state. Read starts one at
 * once, while ReadLater queues it until nothing is under way. Each finished read calls GoOn, which
 * starts the next in the queue, so the queue holds something only while a read is running.
 */
#include "client/core/pictures_ahead.h"

#include <algorithm>
#include <deque>
#include <utility>
#include <vector>

#include "engine/pictures/textures.h"

using namespace engine;

struct CPicturesAhead::SState {
    std::vector<Ref<Texture>> kept;
    std::deque<std::string> later;
    int underWay = 0;

    static void Begin(const std::shared_ptr<SState>& state, const std::string& file) {
        ++state->underWay;
        // The callback holds the state weakly, so a read that ends after the owner has gone
        // neither touches freed memory nor keeps the other pictures alive.
        LoadTextureInBackground(file, [file, wanted = std::weak_ptr(state)](Texture* texture) {
            if (const std::shared_ptr<SState> waiting = wanted.lock()) {
                waiting->kept.emplace_back(texture);
                --waiting->underWay;
                GoOn(waiting);
            }
            // Done in either case, and only after the state has had the chance to take its own
            // reference.
            ReleaseTexture(file);
        });
    }

    static void GoOn(const std::shared_ptr<SState>& state) {
        if (state->underWay > 0 || state->later.empty()) return;
        const std::string file = std::move(state->later.front());
        state->later.pop_front();
        Begin(state, file);
    }
};

CPicturesAhead::CPicturesAhead() : m_state(std::make_shared<SState>()) {
}

CPicturesAhead::~CPicturesAhead() = default;

void CPicturesAhead::Read(const std::string& file) {
    std::deque<std::string>& later = m_state->later;
    const auto waiting = std::find(later.begin(), later.end(), file);
    const bool isWaiting = waiting != later.end();
    if (isWaiting) later.erase(waiting);
    // A file in m_files that no longer waits has been started already, so it is skipped.
    if (m_files.insert(file).second || isWaiting) SState::Begin(m_state, file);
}

void CPicturesAhead::ReadLater(const std::string& file) {
    if (!m_files.insert(file).second) return;
    m_state->later.push_back(file);
    SState::GoOn(m_state);
}

bool CPicturesAhead::IsDone() const {
    return m_state->underWay == 0 && m_state->later.empty();
}
