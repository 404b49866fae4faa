#ifdef __SANITIZE_ADDRESS__

// What libraries keep until the program ends is none of our leaks. They can be named only while they are
// loaded.
extern "C" int dlclose(void*) { return 0; }

extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libfontconfig\nleak:libdbus\nleak:libX\nleak:libxcb\n"
           "leak:libEGL\nleak:libGL\nleak:_dri\nleak:libLLVM\n";
}

#endif
