// The leak check guesses the size of a loaded library's thread-local block from the block's address. When the
// graphics driver's block happens to lie 16 bytes into a page, it guesses wrong and crashes as the program ends.
extern "C" const char* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}
