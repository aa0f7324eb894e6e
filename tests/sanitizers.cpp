// Graphics drivers and the list of fonts hold some memory to the end. The drivers stay loaded, so that the leak
// detector can tell it from ours.

extern "C" int dlclose(void*) { return 0; }

// Its guess at the bounds of a driver's thread-local memory is now and then wrong, and then the leak detector crashes.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }

extern "C" const char* __ubsan_default_options() { return "print_stacktrace=1"; }

extern "C" const char* __lsan_default_suppressions() {
  return "leak:_dri.so\n"
         "leak:libEGL_mesa\n"
         "leak:libGLX_mesa\n"
         "leak:libgallium\n"
         "leak:libfontconfig\n";
}

extern "C" const char* __tsan_default_options() { return "die_after_fork=0"; }

// Their threads synchronise in ways that the sanitizer doesn't see.
extern "C" const char* __tsan_default_suppressions() {
  return "race:_dri.so\n"
         "race:libLLVM\n"
         "race:libopenal\n"
         "race:libglib\n"
         "race:libgobject\n"
         "race:libgst\n"
         "deadlock:libgst\n"
         "deadlock:libdbus\n";
}
