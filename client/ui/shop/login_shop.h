#pragma once

// The offer of the day has not shown itself yet, which it does once in a run of the app.
extern bool g_bShowLoginShop;
