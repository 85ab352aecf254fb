#pragma once

struct SPveOrvikNewBest;

void ShowNewBestRank(const SPveOrvikNewBest& best);  // over the running scene; nothing without news
