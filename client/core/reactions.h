#pragma once

#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "qo_lib/event.h"

// What the features do when the model's events happen. Each feature defines it in its own file:
//
//     const RegisterReactions reactions("mail", [](CReactions& on) {
//         on.Event(EVENT_MAIL_CAME, [] { RefreshEntrance(kFuncMail); });
//         on.Event(EVENT_MAIL_READ, ShowMail);  // takes as many of the event's first arguments as it needs
//     });
//
// The game stage owns this table and has it filled again at each start of the client. So a reaction's state belongs in
// its captures, not in a static (see ui/shop/reactions.cpp). Reactions also run while no hub is shown.
// Reactions to the same event run in the order of their features' names.
class CReactions {
public:
    CReactions();
    ~CReactions();

    template <class Reaction>
    void Event(qo_lib::QoEventDefine& event, Reaction reaction) {
        AddTyped(event, std::function(std::move(reaction)));
    }
    void EveryTick(std::function<void()> reaction) { m_ticks.push_back(std::move(reaction)); }

private:
    friend class CGameStageGame;

    using Call = std::function<void(const qo_lib::QoArg*)>;

    // The single listener for all reactions to an event. With several, their order would change from start to start.
    struct CRelay : qo_lib::QoObject {
        template <class... Args>
        void Forward(Args... args) {
            const qo_lib::QoArg cells[qo_lib::QoEventBroadcast::kMaxArguments] = {args...};
            for (const Call& call : calls) call(cells);
        }
        std::vector<Call> calls;
    };
    struct SRow {
        qo_lib::QoEventDefine* event;
        std::string kinds;  // of its parameters
        Call call;
        bool (*listen)(qo_lib::QoEventDefine*, CRelay*);  // for as many arguments as this reaction takes
    };

    // What holds an argument of that kind whole.
    template <class T>
    using Cell = std::conditional_t<std::is_pointer_v<T>, const void*,
                                    std::conditional_t<std::is_same_v<T, float>, float, uint32_t>>;

    template <class... Args, size_t... I>
    static Call Unpacking(std::function<void(Args...)> reaction, std::index_sequence<I...>) {
        return [reaction]([[maybe_unused]] const qo_lib::QoArg* cells) { reaction(cells[I].template As<Args>()...); };
    }
    template <class... Args>
    void AddTyped(qo_lib::QoEventDefine& event, std::function<void(Args...)> reaction) {
        const auto listen = [](qo_lib::QoEventDefine* heard, CRelay* relay) {
            return qo_lib::eventBroadcast().RegisterEventNotify(heard, relay, &CRelay::Forward<Cell<Args>...>);
        };
        m_rows.push_back({&event, std::string{qo_lib::QoArg::Kind<Args>()...},
                          Unpacking(std::move(reaction), std::index_sequence_for<Args...>()), listen});
    }

    bool Subscribe();  // false, and a log line, when a reaction's parameters do not suit its event
    bool Subscribe(qo_lib::QoEventDefine& event, const std::vector<SRow>& rows);
    void Tick() const;

    std::vector<SRow> m_rows;  // until they are subscribed
    std::vector<std::unique_ptr<CRelay>> m_relays;
    std::vector<std::function<void()>> m_ticks;
};

// For every game stage that is made while it lives.
class RegisterReactions {
public:
    RegisterReactions(const char* feature, std::function<void(CReactions&)> fill);
    ~RegisterReactions();
    RegisterReactions(const RegisterReactions&) = delete;
    RegisterReactions& operator=(const RegisterReactions&) = delete;

private:
    friend class CReactions;

    const std::string m_feature;
    const std::function<void(CReactions&)> m_fill;
};
