// Settings of the sanitizers for tests. Leak reports leave out system libraries that keep some memory until
// the process ends.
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

// Leak reports can only name libraries that are still loaded. Without this function, closing the window would
// unload those of the graphics driver.
void keepLibrariesLoaded() {
  const auto keep = [](dl_phdr_info* library, size_t, void*) {
    if (library->dlpi_name[0]) dlopen(library->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
    return 0;
  };
  dl_iterate_phdr(keep, nullptr);
}
