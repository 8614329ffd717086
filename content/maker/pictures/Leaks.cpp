// The font library keeps a little memory to the end of the process; a leak report need not tell of it.
extern "C" __attribute__((visibility("default"))) const char* __lsan_default_suppressions() {
  return "leak:libfontconfig\n";
}
