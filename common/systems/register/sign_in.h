#pragma once

class CGameUser;

// Whether today's sign-in is still open: once a day, until the month's count has caught up with the date.
bool CheckCanGet(const CGameUser& user);
