// Under the address sanitizer, memory that nothing refers to at the end counts as a fault.
#if __has_feature(address_sanitizer)

// Keeps the graphics driver loaded until the search for leaks is over: only the driver's own memory refers to
// what the driver has allocated.
extern "C" int dlclose(void*) { return 0; }

#endif
