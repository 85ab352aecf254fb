#pragma once

// Whether the offer of the day hasn't opened by itself yet, which it does once while the app runs.
extern bool g_bShowLoginShop;
