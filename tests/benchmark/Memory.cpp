/*
 * Replaces the global new and delete to count each thread's allocations, and reads the process's
 * resident memory from Linux.
 */
#include "tests/benchmark/Memory.h"

#include <malloc.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <new>

namespace {

thread_local int64_t allocationCount = 0;

void* counted(void* block) {
    if (!block) throw std::bad_alloc();
    ++allocationCount;
    return block;
}

}  // namespace

// The library's other forms lead to these.
void* operator new(size_t size) { return counted(std::malloc(size)); }
void* operator new(size_t size, std::align_val_t alignment) {
    return counted(memalign(static_cast<size_t>(alignment), size));
}
void operator delete(void* block) noexcept { std::free(block); }
void operator delete(void* block, size_t) noexcept { std::free(block); }

int64_t Memory::allocations() { return allocationCount; }

double Memory::residentMegabytes() {
    malloc_trim(0);
    double mappedPages = 0;
    double residentPages = 0;
    // Both figures are in pages: 25,600 resident ones of 4,096 bytes give 104.9 MB. Were the file
    // unreadable, the result would be 0.
    std::ifstream("/proc/self/statm") >> mappedPages >> residentPages;
    return residentPages * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}
