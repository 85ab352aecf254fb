// For the phone's library. When the app ends the process, the game may still run on its own thread, so none of its
// static objects may be destroyed. The compiler registers their destructors here, and this function forgets them.
extern "C" int __cxa_atexit(void (*)(void*), void*, void*) {
    return 0;
}
