// Under the address sanitizer, memory that nothing refers to at the end counts as a fault.
#if __has_feature(address_sanitizer)

// The graphics driver refers to its own from within itself: it stays loaded until that was looked at.
extern "C" int dlclose(void*) { return 0; }

#endif
