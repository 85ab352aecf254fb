/*
 * Shows skeleton figures that perform on request and armatures that mostly play in loops. The
 * buttons of the upper card come from the first fighter's list of animations, and each starts its
 * animation on all fighters, which then return to rest by themselves. In the lower card a chest
 * shakes until its button opens it, and shakes again a second after the opening is completed.
 */
#include "engine/figures/armature.h"
#include "engine/figures/skeleton.h"
#include "engine/pictures/sprite.h"
#include "gallery/look.h"
#include "gallery/pages.h"

namespace gallery {
namespace {

using namespace engine;

constexpr const char* kFighters[] = {"knight", "archer", "mage", "goblin"};
constexpr const char* kResting = "idle";

// Plays the requested animation and then rests again. The named moments of its animations rise above its head.
class Fighter : public Skeleton {
public:
    explicit Fighter(const std::string& name) : Skeleton("res/npc/" + name + ".json", "res/npc/" + name + ".atlas") {}

    void Perform(const std::string& animation) {
        SetMix(0.2f);
        Play(animation);
        // Queued behind the animation, so no timer is needed to bring the figure back to rest.
        Queue(kResting, true);
    }

    void onAnimationStateEvent(int, EventType type, const Event& event, int) override {
        if (type != EventType::kEvent) return;
        // The label goes into the parent, because the mirrored scale of a fighter would mirror the
        // text as well.
        Parent()
            ->Put<Label>(At(Box().At(kTop)), event.name, Outlined(24, kGold))
            .Run(act::Sequence({act::Together({act::MoveBy(0.7f, {0, 30}), act::FadeOut(0.7f)}), act::Remove()}));
    }
};

void PutFighters(Node& card) {
    std::vector<Fighter*> fighters;
    for (const char* name : kFighters) {
        Fighter* fighter = card.Add(create<Fighter>(name), At(130 + 210.0f * fighters.size(), 76));
        // Without one of its fighters the card gets no buttons. Past the loop the list is
        // complete, so front and back are valid.
        if (!fighter) return;
        fighter->SetScale({-1, 1});  // figures are drawn facing left
        fighter->Perform(kResting);
        fighters.push_back(fighter);
    }
    // The others are mirrored to face right, and the last one faces them.
    fighters.back()->SetScale(1);

    const std::vector<std::string> animations = fighters.front()->Animations();
    // Eight animations, for example, give a pitch of 880 / 8 = 110, the first button at x = 65 and
    // a width of 106 for each.
    const float pitch = (card.Width() - 20) / animations.size();
    float x = 10 + pitch / 2;
    for (const std::string& animation : animations) {
        Button& button = PutButton(card, {x, 32}, animation, "g_button_blue.png", {pitch - 4, 40});
        // The handler has its own copy of the list, since the local one ends with this function.
        // The fighters stand in the same card as the button.
        button.SetTitle(animation, Outlined(15, kWhite)).OnTap([=] {
            for (Fighter* fighter : fighters) fighter->Perform(animation);
        });
        x += pitch;
    }
}

void PutLoop(Node& card, const Placement& place, const std::string& name, const char* movement) {
    if (Armature* armature = card.Add(Armature::FromFile("res/texiao/" + name + ".ExportJson"), place)) {
        armature->Play(movement, Armature::Loop::kForever);
    }
}

void PutChest(Node& card, Vec2 place) {
    Armature* chest = card.Add(Armature::FromFile("res/texiao/baoxiang01.ExportJson"), At(place));
    if (!chest) return;
    const auto shake = [chest] { chest->Play("baoxiangyaohuang", Armature::Loop::kForever); };
    shake();
    chest->OnMilestone([=](Armature::Milestone reached) {
        if (reached == Armature::Milestone::kCompleted) chest->After(1, shake);
    });
    PutButton(card, {place.x + 130, 70}, "Open", "g_button.png", {100, 46}).OnTap([chest] {
        // Drops a shake that is still waiting from the last opening, as it would break into the
        // new one.
        chest->StopActions();
        chest->Play("baoxiangdakai", Armature::Loop::kOnce);
    });
}

void PutArmatures(Node& card) {
    card.Put<Sprite>(At(130, 70), "g_icon_3.png");
    PutLoop(card, At(130, 70), "kuangtexiao", "Animation3");
    PutLoop(card, At(400, 66).Scale(0.8f), "levelup", "levelup");
    PutChest(card, {670, 66});
}

}  // namespace

void BuildFigures(Node& page) {
    PutFighters(PutCard(page, {0, 178, 900, 322}, "Skeletons"));
    PutArmatures(PutCard(page, {0, 0, 900, 170}, "Armatures"));
}

}  // namespace gallery
