#pragma once

#include <vector>

struct SItemPile;

void ShowExchangeResult(const std::vector<SItemPile>& chips);  // the soul stones that an exchange has brought
