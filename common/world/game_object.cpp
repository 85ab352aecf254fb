/*
 * Runs the periodic timers of the world's objects. Setting a timer stores it in the object's own
 * list and links the object into a global one. UpdateTimerObject walks the global list and passes
 * the elapsed time to UpdateTimer, which calls OnTimer for each period that has run out. Since
 * OnTimer may change timers or destroy objects, g_lastWalked keeps the place in the global list,
 * and a Pass on the stack tells UpdateTimer when its timers were cleared.
 */
#include "common/world/game_object.h"

#include <algorithm>
#include <limits>

QO_DEFINE_CLASS(CGameObject, qo_lib::QoObject, 1001)

namespace {

// SetTimer cuts longer periods down to this, almost 25 days in milliseconds.
constexpr uint32_t kLongestPeriod = std::numeric_limits<int32_t>::max();

CGameObject* g_firstTimed = nullptr;
CGameObject* g_lastTimed = nullptr;
CGameObject* g_lastWalked = nullptr;  // the current pass continues behind it

}  // namespace

// A loop over one object's timers. Clearing them ends it, because the object may be gone then.
struct CGameObject::Pass {
    explicit Pass(CGameObject& walked) : object(walked), outer(walked.m_pass) { object.m_pass = this; }
    ~Pass() {
        if (!ended) object.m_pass = outer;
    }

    CGameObject& object;
    Pass* const outer;
    bool ended = false;
};

CGameObject::~CGameObject() {
    ClearTimer();
}

bool CGameObject::OnCreate(uint32_t param1, uint32_t param2) {
    m_param1 = param1;
    m_param2 = param2;
    return true;
}

// Setting an existing id restarts it with a full period but leaves its active flag alone, so a
// paused timer stays paused.
bool CGameObject::SetTimer(uint32_t id, uint32_t periodMs) {
    if (periodMs == 0) return StopTimer(id);
    STimer* timer = FindTimer(id);
    if (!timer) timer = &m_timers.emplace_back(STimer{id});
    timer->period = std::min(periodMs, kLongestPeriod);
    timer->remaining = timer->period;
    timer->alive = true;
    AddTimerObject(*this);
    return true;
}

bool CGameObject::StopTimer(uint32_t id) {
    STimer* timer = FindTimer(id);
    // Only marked, because a running pass may hold an iterator to it. Setting the id again before
    // it is erased revives the same entry.
    if (timer) timer->alive = false;
    return timer != nullptr;
}

bool CGameObject::ActiveTimer(uint32_t id, bool on) {
    STimer* timer = FindTimer(id);
    if (!timer) return false;
    timer->active = on;
    if (on) AddTimerObject(*this);
    return true;
}

CGameObject::STimer* CGameObject::FindTimer(uint32_t id) {
    const auto found = std::find_if(m_timers.begin(), m_timers.end(), [id](const STimer& t) { return t.id == id; });
    return found == m_timers.end() ? nullptr : &*found;
}

// A long step fires a timer several times: with period 100, 30 remaining and 250 elapsed,
// remaining goes to -220, then through -120 and -20 to 80, with three calls of OnTimer.
int CGameObject::UpdateTimer(uint32_t elapsedMs) {
    const Pass pass(*this);
    int running = 0;
    for (auto timer = m_timers.begin(); timer != m_timers.end();) {
        // Only the outermost pass erases, since an outer one may stand on this very element.
        if (timer->active && !timer->alive && !pass.outer) {
            timer = m_timers.erase(timer);
            continue;
        }
        if (timer->active && timer->alive) {
            ++running;
            timer->remaining -= elapsedMs;
        }
        while (timer->remaining <= 0 && timer->alive && timer->active && !m_destroyed) {
            // first, so that a timer that is set again in OnTimer waits one period, not two
            timer->remaining += timer->period;
            OnTimer(timer->id);
            // The object may be deleted by now, so nothing but locals may be touched from here on.
            if (pass.ended) return running;
        }
        ++timer;
    }
    return running;
}

void CGameObject::ClearTimer() {
    // Nested passes are all told, and m_pass ends as null, so their destructors leave the object
    // alone.
    for (; m_pass; m_pass = m_pass->outer) m_pass->ended = true;
    m_timers.clear();
    RemoveTimerObject(*this);
}

void CGameObject::UpdateTimerObject(uint32_t elapsedMs) {
    // The successor is looked up after the timers have run, so objects linked or removed meanwhile
    // are taken into account.
    for (CGameObject* next = g_firstTimed; next; next = g_lastWalked ? g_lastWalked->m_nextTimed : g_firstTimed) {
        g_lastWalked = next;
        if (!next->m_destroyed) next->UpdateTimer(elapsedMs);
    }
    g_lastWalked = nullptr;
}

uint32_t CGameObject::GetNextObjId() {
    static uint32_t last = 0;
    return ++last;
}

void CGameObject::AddTimerObject(CGameObject& object) {
    if (object.m_listed) return;
    object.m_listed = true;
    object.m_previousTimed = g_lastTimed;
    (g_lastTimed ? g_lastTimed->m_nextTimed : g_firstTimed) = &object;
    g_lastTimed = &object;
}

void CGameObject::RemoveTimerObject(CGameObject& object) {
    if (!object.m_listed) return;
    // Steps back so that the walk goes on with the removed object's successor. With no predecessor
    // this is null, and the walk takes the new first object.
    if (g_lastWalked == &object) g_lastWalked = object.m_previousTimed;
    (object.m_previousTimed ? object.m_previousTimed->m_nextTimed : g_firstTimed) = object.m_nextTimed;
    (object.m_nextTimed ? object.m_nextTimed->m_previousTimed : g_lastTimed) = object.m_previousTimed;
    object.m_previousTimed = object.m_nextTimed = nullptr;
    object.m_listed = false;
}
