/*
 * Compares the player's sign-in record with the clock: a monthCount of 5 closes the 5th and can
 * open on the 6th.
 */
#include "common/systems/register/sign_in.h"

#include "common/data/resources.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "qo_lib/time.h"

bool CheckCanGet(const CGameUser& user) {
    const qo_lib::QoTime today(static_cast<time_t>(qo_lib::QoTime::Second()));
    return user.signIn.lastDay != GetNowDay(CROSS_DAY_HOUR) && user.signIn.monthCount < today.day;
}
