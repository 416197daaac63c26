// Part of every program that is built with the sanitizers: what their search for leaks must know of foreign libraries.

// Libraries stay loaded. The OpenGL driver holds a few blocks in its globals, which would look lost once it is gone.
extern "C" int dlclose(void*) { return 0; }

// The library of the desktop's message bus loses a block.
extern "C" const char* __lsan_default_suppressions() { return "leak:libdbus-1\n"; }
