/*
 * Passes a player's boss result through a packet in two field orders: only clients get the rank,
 * only servers the time.
 */
#include "common/systems/world_boss/ranking.h"

#include "qo_lib/packet.h"

bool WorldBossRanking::SerializeTop(qo_lib::QoPacket& packet) {
    return !(packet << id << name << rank << damage << level << rewardTaken).IsError();
}

bool WorldBossRanking::SerializeTopDB(qo_lib::QoPacket& packet) {
    return !(packet << name << damage << level << id << time << rewardTaken).IsError();
}
