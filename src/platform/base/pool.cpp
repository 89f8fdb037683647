#include "platform/base/pool.h"

#include <sanitizer/asan_interface.h>

#include <algorithm>
#include <array>
#include <bit>
#include <new>

namespace kv::Pool {
namespace {

constexpr std::size_t kSmallestBlock = 16;
constexpr std::size_t kLargestBlock = std::size_t{1} << 16;
constexpr std::size_t kSlabBytes = std::size_t{1} << 16;

struct Shelves {
    std::array<std::vector<void*>, std::bit_width(kLargestBlock)> bySize;  // powers of two
    std::array<std::size_t, std::bit_width(kLargestBlock)> blocksMade{};
    std::vector<void*> slabs;
};

// Never freed: static objects may give blocks back while the program shuts down.
Shelves& TheShelves() {
    static auto* const shelves = new Shelves;
    return *shelves;
}

std::size_t ShelfFor(std::size_t bytes) { return std::bit_width(std::max(bytes, kSmallestBlock) - 1); }

void Restock(Shelves& shelves, std::size_t shelf) {
    const std::size_t blockBytes = std::size_t{1} << shelf;
    auto* slab = static_cast<std::byte*>(::operator new(kSlabBytes));
    shelves.slabs.push_back(slab);
    shelves.blocksMade[shelf] += kSlabBytes / blockBytes;
    shelves.bySize[shelf].reserve(std::bit_ceil(shelves.blocksMade[shelf]));
    for (std::size_t end = kSlabBytes; end > 0; end -= blockBytes)
        shelves.bySize[shelf].push_back(slab + end - blockBytes);
    ASAN_POISON_MEMORY_REGION(slab, kSlabBytes);
}

}  // namespace

void* Take(std::size_t bytes) {
    if (bytes > kLargestBlock) return ::operator new(bytes);
    Shelves& shelves = TheShelves();
    const std::size_t shelf = ShelfFor(bytes);
    if (shelves.bySize[shelf].empty()) Restock(shelves, shelf);
    void* block = shelves.bySize[shelf].back();
    shelves.bySize[shelf].pop_back();
    ASAN_UNPOISON_MEMORY_REGION(block, bytes);
    return block;
}

void GiveBack(void* block, std::size_t bytes) {
    if (bytes > kLargestBlock) {
        ::operator delete(block);
        return;
    }
    ASAN_POISON_MEMORY_REGION(block, bytes);
    TheShelves().bySize[ShelfFor(bytes)].push_back(block);
}

}  // namespace kv::Pool
