#include "qo_lib/event.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <deque>
#include <functional>

using namespace qo_lib;

namespace {

enum EColour { kGreen = -2 };

// Notes what it hears, then does what the test asks for.
class Listener : public QoObject {
public:
    explicit Listener(std::string& heard, char name = 'x') : m_heard(heard), m_name(name) {}

    void Hear() {
        m_heard += m_name;
        if (then) then();
    }

    std::function<void()> then;

private:
    std::string& m_heard;
    char m_name;
};

bool Listen(QoEventDefine& event, Listener& listener) {
    return eventBroadcast().RegisterEventNotify(&event, &listener, &Listener::Hear);
}

class Arguments : public QoObject {
public:
    virtual int All(Arguments* p, const char* s, int i, unsigned d, unsigned short w, char c, bool b, float f) {
        pointer = p;
        text = s;
        numbers = {double(i), double(d), double(w), double(c), double(b), f};
        return 0;
    }
    void Colour(EColour colour) { numbers = {double(colour)}; }

    Arguments* pointer = nullptr;
    const char* text = nullptr;
    std::vector<double> numbers;
};

QoEventDefine g_farewell("test farewell", "");

class Base : public QoObject {
    QO_CLASS(Base)

public:
    ~Base() override { eventBroadcast().SendEvent(&g_farewell); }
};

class Derived : public Base {
    QO_CLASS(Derived)

public:
    void Hear() { ++*heard; }
    std::unique_ptr<int> heard = std::make_unique<int>(0);
};

QO_DEFINE_CLASS(Base, QoObject, 0)
QO_DEFINE_CLASS(Derived, Base, 0)

}  // namespace

TEST(Event, ArgumentsArriveInTheHandlersTypes) {
    static QoEventDefine all("test all letters", "psidwcbf");
    static QoEventDefine colour("test colour", "i");
    Arguments object;
    ASSERT_TRUE(eventBroadcast().RegisterEventNotify(&all, &object, &Arguments::All));
    ASSERT_TRUE(eventBroadcast().RegisterEventNotify(&colour, &object, &Arguments::Colour));

    const char* text = "text";
    EXPECT_TRUE(eventBroadcast().SendEvent(&all, &object, text, -5, 4000000000u, 65535, 'c', true, -1.5f));
    EXPECT_EQ(object.pointer, &object);
    EXPECT_EQ(object.text, text);
    EXPECT_EQ(object.numbers, (std::vector<double>{-5, 4000000000.0, 65535, 'c', 1, -1.5}));

    EXPECT_TRUE(eventBroadcast().SendEvent(&colour, kGreen));
    EXPECT_EQ(object.numbers, std::vector<double>{kGreen});

    // Without arguments the letters do not matter: the handler gets nothing of everything.
    EXPECT_TRUE(eventBroadcast().SendEvent(&all));
    EXPECT_EQ(object.pointer, nullptr);
    EXPECT_EQ(object.text, nullptr);
    EXPECT_EQ(object.numbers, std::vector<double>(6, 0));
}

TEST(Event, RefusesWhatDoesNotFit) {
    static QoEventDefine event("test refusals", "pi");
    static QoEventDefine sameName("test refusals", "");
    static QoEventDefine nameless("", "");
    static QoEventDefine number("test number", "i");
    std::string heard;
    Listener listener(heard);
    ASSERT_TRUE(Listen(event, listener));

    EXPECT_FALSE(Listen(sameName, listener));
    EXPECT_STREQ(eventBroadcast().GetError(), "RegisterEventNotify error: QoEventDefine has same name:test refusals");
    EXPECT_FALSE(Listen(nameless, listener));
    EXPECT_STREQ(eventBroadcast().GetError(), "");
    EXPECT_FALSE(eventBroadcast().RegisterEventNotify(&event, static_cast<Listener*>(nullptr), &Listener::Hear));
    EXPECT_FALSE(eventBroadcast().RegisterEventNotify(nullptr, &listener, &Listener::Hear));

    Arguments object;  // would take the number for a pointer
    EXPECT_FALSE(eventBroadcast().RegisterEventNotify(&number, &object, &Arguments::All));

    EXPECT_FALSE(eventBroadcast().SendEvent(nullptr));
    EXPECT_FALSE(eventBroadcast().SendEvent(&event, &listener));
    EXPECT_FALSE(eventBroadcast().SendEvent(&event, &listener, 1, 2));
    EXPECT_EQ(heard, "");
    EXPECT_TRUE(eventBroadcast().SendEvent(&event, &listener, 1));
    EXPECT_EQ(heard, "x");
}

TEST(Event, DestroyedObjectLosesItsHandlersOnly) {
    static QoEventDefine events[] = {{"test end 1", ""}, {"test end 2", ""}, {"test end 3", ""}};
    std::string heard;
    Listener stays(heard, 's');
    {
        Listener goes(heard, 'g');
        for (QoEventDefine& event : events) {
            Listen(event, goes);
            Listen(event, stays);
        }
        Listen(events[0], goes);  // twice: called twice
        eventBroadcast().SendEvent(&events[0]);
        EXPECT_EQ(std::count(heard.begin(), heard.end(), 'g'), 2);
    }
    heard.clear();
    for (QoEventDefine& event : events) EXPECT_TRUE(eventBroadcast().SendEvent(&event));
    EXPECT_EQ(heard, "sss");
}

TEST(Event, SendingFromADestructorSparesTheDestroyedPart) {
    Derived object;
    ASSERT_TRUE(eventBroadcast().RegisterEventNotify(&g_farewell, &object, &Derived::Hear));
    eventBroadcast().SendEvent(&g_farewell);
    EXPECT_EQ(*object.heard, 1);
}  // Base's destructor sends once more: calling Derived::Hear would crash

// Buckets of the handler's number, the newest first in each; 194 handlers need 389 buckets.
TEST(Event, CallsInBucketOrder) {
    // An event keeps its buckets forever, so each run of the test in a process uses a new one.
    static auto& names = *new std::deque<std::string>;
    names.push_back("test order " + std::to_string(names.size()));
    QoEventDefine& event = *new QoEventDefine(names.back().c_str(), "");
    std::vector<uint32_t> called;
    struct Numbered : QoObject {
        void Hear() { called->push_back(number); }
        std::vector<uint32_t>* called;
        uint32_t number;
    };
    std::vector<std::unique_ptr<Numbered>> objects;

    const auto expectOrder = [&](uint32_t buckets) {
        std::vector<uint32_t> expected;
        for (const auto& object : objects) expected.push_back(object->number);
        std::sort(expected.begin(), expected.end(), [=](uint32_t a, uint32_t b) {
            return a % buckets != b % buckets ? a % buckets < b % buckets : a > b;
        });
        called.clear();
        eventBroadcast().SendEvent(&event);
        EXPECT_EQ(called, expected);
    };
    const auto add = [&](int count) {
        for (int i = 0; i < count; ++i) {
            auto object = std::make_unique<Numbered>();
            object->called = &called;
            object->number = eventBroadcast().GetNextId();
            ASSERT_TRUE(eventBroadcast().RegisterEventNotify(&event, object.get(), &Numbered::Hear));
            objects.push_back(std::move(object));
        }
    };

    add(150);
    objects.erase(objects.begin() + 20, objects.begin() + 120);
    add(143);
    expectOrder(193);
    add(1);
    expectOrder(389);
    objects.erase(objects.begin(), objects.begin() + 100);
    expectOrder(389);
}

TEST(Event, HandlersMayChangeEverythingDuringASend) {
    static QoEventDefine event("test changes", "");
    std::string heard;
    {  // Until the next numbers are called in the order of their registration.
        Listener filler(heard);
        static QoEventDefine unused("test unused", "");
        while (eventBroadcast().GetNextId() % 193 != 0) Listen(unused, filler);
    }
    std::unique_ptr<Listener> listeners[6];
    for (int i = 0; i < 5; ++i) {
        listeners[i] = std::make_unique<Listener>(heard, "abcde"[i]);
        Listen(event, *listeners[i]);
    }

    int depth = 0;
    listeners[1]->then = [&] {
        if (depth > 0) return;
        ++depth;
        listeners[0].reset();  // called already
        listeners[3].reset();  // to be called
        listeners[5] = std::make_unique<Listener>(heard, 'f');
        Listen(event, *listeners[5]);
        heard += '(';
        eventBroadcast().SendEvent(&event);
        heard += ')';
    };
    listeners[2]->then = [&] {
        if (heard.find(')') != std::string::npos) listeners[2].reset();  // itself
    };
    eventBroadcast().SendEvent(&event);
    EXPECT_EQ(heard, "ab(bcef)ce");

    heard.clear();
    eventBroadcast().SendEvent(&event);
    EXPECT_EQ(heard, "bef");
}
