#pragma once

// Opens the recharge window at the page of a VIP level, with its privileges and its pack. For the offers themselves
// there is Enter(kFuncRecharge).
void ShowVipPage(int vipLevel);
