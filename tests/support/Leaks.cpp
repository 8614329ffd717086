// Leak reports leave out the graphics driver and the font libraries, which keep some memory until the process
// ends.
#include <dlfcn.h>
#include <link.h>

#include "support/Play.h"

extern "C" __attribute__((visibility("default"))) const char* __lsan_default_suppressions() {
  return "leak:libGL\nleak:libEGL\nleak:libgallium\nleak:_dri.so\nleak:libLLVM\nleak:libfontconfig\n"
         "leak:libSDL2\nleak:libdbus\n";
}

// To find thread-local memory of loaded libraries, the sanitizer guesses at addresses and sometimes reads
// wrong ones. So this search is switched off.
extern "C" __attribute__((visibility("default"))) const char* __asan_default_options() {
  return "intercept_tls_get_addr=0";
}

// The libraries of the graphics driver would be unloaded with the window, and leak reports could not name
// them.
void keepLibrariesLoaded() {
  const auto keep = [](dl_phdr_info* library, size_t, void*) {
    if (library->dlpi_name[0]) dlopen(library->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
    return 0;
  };
  dl_iterate_phdr(keep, nullptr);
}
