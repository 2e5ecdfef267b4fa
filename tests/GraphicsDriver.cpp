/*
 * Names the driver to the leak sanitizer and pins it in memory with its libraries.
 */
#include "GraphicsDriver.h"

#include <dlfcn.h>
#include <string>

extern "C" const char* __lsan_default_suppressions();  // NOLINT: the sanitiser's name
extern "C" const char* __lsan_default_suppressions() { // NOLINT
    return "leak:swrast_dri.so\n";
}

void warren::KeepGraphicsDriverLoaded() {
    // RTLD_NOLOAD loads nothing new: a missing library is skipped. RTLD_NODELETE keeps a loaded
    // one until the program ends.
    for (const char* folder : {"/usr/lib/x86_64-linux-gnu/dri/", "/usr/lib/aarch64-linux-gnu/dri/"})
        dlopen((std::string(folder) + "swrast_dri.so").c_str(), RTLD_NOW | RTLD_NOLOAD | RTLD_NODELETE);
    for (const char* library :
         {"libEGL_mesa.so.0", "libGLX_mesa.so.0", "libglapi.so.0", "libgbm.so.1"}) // the driver needs these libraries
        dlopen(library, RTLD_NOW | RTLD_NOLOAD | RTLD_NODELETE);
}
