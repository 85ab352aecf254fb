#include "client/systems/mark_client.h"

#include "client/core/game_client.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/world.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGsMarkMgrClt, CGsMarkMgr, 0)

qo_lib::QoEventDefine CEV_MARKS_TOLD("MarksTold", "");
qo_lib::QoEventDefine CEV_MARK_ENGRAVED("MarkEngraved", "i");
qo_lib::QoEventDefine CEV_MARK_CLEARED("MarkCleared", "i");
qo_lib::QoEventDefine CEV_MARK_LEVEL("MarkLevel", "i");
qo_lib::QoEventDefine CEV_MARK_WASHED("MarkWashed", "i");
qo_lib::QoEventDefine CEV_MARK_WASH_SETTLED("MarkWashSettled", "i");
qo_lib::QoEventDefine CEV_MARK_REFUSED("MarkRefused", "i");

namespace {

bool HasPlace(int place) {
    return CGsMarkMgr::FindMark(*GetUser(), place) != nullptr;
}

// For an answer whose place and result have been read: whether to apply its change.
bool IsGranted(int place, uint8_t result) {
    if (result != kMarkOk) Broadcast(CEV_MARK_REFUSED, int{result});
    return result == kMarkOk && HasPlace(place);
}

}  // namespace

CGsMarkMgrClt* MarkSystem() {
    return FindSystem<CGsMarkMgrClt>(kMarkSystemName);
}

bool CGsMarkMgrClt::Init(const qo_lib::QoIni& config) {
    if (!CGsMarkMgr::Init(config)) return false;
    using Self = CGsMarkMgrClt;
    using namespace s2c_mark;
    static const Command<Self> kCommands[] = {
        {kInfo, &Self::RC_MarkInfo, "s2c_mark_info"},
        {kEngraved, &Self::RC_MarkKeYin, "s2c_mark_keyin_back"},
        {kCleared, &Self::RC_MarkClearKeYin, "s2c_mark_clear_keyin_back"},
        {kLevelledUp, &Self::RC_MarkUpLevel, "s2c_mark_uplevel_back"},
        {kWashed, &Self::RC_MarkWash, "s2c_mark_wash_back"},
        {kSettled, &Self::RC_MarkWashDeal, "s2c_mark_wash_del_back"},
    };
    RegisterCmd(this, kCommands);
    return true;
}

// An engraving has no result in its answer, so the server refuses it with a toast.
void CGsMarkMgrClt::Send_MarkKeYin(uint8_t place, uint8_t type) const {
    if (!GetUser()) return;
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_mark::kEngrave), SMarkChoice{place, type}),
                      s2c_mark::kEngraved, ERefusal::kByMessage);
}

void CGsMarkMgrClt::Send_MarkClearKeYin(uint8_t place) const {
    if (!GetUser()) return;
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_mark::kClear), place), s2c_mark::kCleared);
}

void CGsMarkMgrClt::Send_MarkUpLevel(uint8_t place) const {
    if (!GetUser()) return;
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_mark::kLevelUp), place), s2c_mark::kLevelledUp);
}

void CGsMarkMgrClt::Send_MarkWash(uint8_t place, uint8_t mode) const {
    if (!GetUser()) return;
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_mark::kWash), SMarkChoice{place, mode}),
                      s2c_mark::kWashed);
}

void CGsMarkMgrClt::Send_MarkWashDel(uint8_t place, uint8_t choice) const {
    if (GetUser())
        App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_mark::kSettle), SMarkChoice{place, choice}));
}

int CGsMarkMgrClt::RC_MarkInfo(QoPacket& in) {
    SMarks told;
    if (!told.Serialize(in) || !GetUser()) return kUnreadable;
    GetUser()->GetMarks() = told.marks;
    GetUser()->GetHeroes().RefreshBonuses();
    Broadcast(CEV_MARKS_TOLD);
    return kHandled;
}

int CGsMarkMgrClt::RC_MarkKeYin(QoPacket& in) {
    SMarkChoice engraved;
    if (!engraved.Serialize(in) || !GetUser()) return kUnreadable;
    if (!HasPlace(engraved.place)) return kHandled;
    Engrave(*GetUser(), engraved.place, engraved.value);
    Broadcast(CEV_MARK_ENGRAVED, int{engraved.place});
    return kHandled;
}

int CGsMarkMgrClt::RC_MarkClearKeYin(QoPacket& in) {
    SMarkChoice answer;
    if (!answer.Serialize(in) || !GetUser()) return kUnreadable;
    if (!IsGranted(answer.place, answer.value)) return kHandled;
    Clear(*GetUser(), answer.place);
    Broadcast(CEV_MARK_CLEARED, int{answer.place});
    return kHandled;
}

int CGsMarkMgrClt::RC_MarkUpLevel(QoPacket& in) {
    SMarkChoice answer;
    if (!answer.Serialize(in) || !GetUser()) return kUnreadable;
    if (!IsGranted(answer.place, answer.value)) return kHandled;
    RaiseLevel(*GetUser(), answer.place);
    Broadcast(CEV_MARK_LEVEL, int{answer.place});
    return kHandled;
}

int CGsMarkMgrClt::RC_MarkWash(QoPacket& in) {
    SMarkWash answer;
    if (!answer.Serialize(in) || !GetUser()) return kUnreadable;
    if (!IsGranted(answer.place, answer.result)) return kHandled;
    MarkUserInfo& mark = *FindMark(*GetUser(), answer.place);
    mark.washPending = answer.mark.washPending;
    for (size_t i = 0; i < mark.entries.size(); ++i) mark.entries[i].washResult = answer.mark.entries[i].washResult;
    Broadcast(CEV_MARK_WASHED, int{answer.place});
    return kHandled;
}

int CGsMarkMgrClt::RC_MarkWashDeal(QoPacket& in) {
    SMarkChoice settled;
    if (!settled.Serialize(in) || !GetUser()) return kUnreadable;
    if (!HasPlace(settled.place)) return kHandled;
    SettleWash(*GetUser(), settled.place, settled.value == kKeepWash);
    Broadcast(CEV_MARK_WASH_SETTLED, int{settled.place});
    return kHandled;
}
