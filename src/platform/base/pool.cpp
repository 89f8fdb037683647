#include "platform/base/pool.h"

#include <sanitizer/asan_interface.h>

#include <algorithm>
#include <array>
#include <bit>
#include <new>
#include <utility>

namespace kv::Pool {
namespace {

constexpr std::size_t kSmallestBlock = 16;
constexpr std::size_t kLargestBlock = std::size_t{1} << 16;
constexpr std::size_t kSlabBytes = std::size_t{1} << 16;
constexpr std::size_t kSpareSlabs = 64;  // untouched, they cost only addresses

struct FreeBlock {
    FreeBlock* next;
};

struct Shelves {
    std::array<FreeBlock*, std::bit_width(kLargestBlock)> bySize{};  // powers of two
    std::vector<void*> slabs;
    std::size_t slabsCutUp = 0;  // the rest are spare
};

// Never freed: static objects may give blocks back while the program shuts down.
Shelves& TheShelves() {
    static auto* const shelves = new Shelves;
    return *shelves;
}

std::size_t ShelfFor(std::size_t bytes) { return std::bit_width(std::max(bytes, kSmallestBlock) - 1); }

void Shelve(Shelves& shelves, std::size_t shelf, void* block) {
    ASAN_UNPOISON_MEMORY_REGION(block, sizeof(FreeBlock));
    shelves.bySize[shelf] = new (block) FreeBlock{shelves.bySize[shelf]};
    ASAN_POISON_MEMORY_REGION(block, std::size_t{1} << shelf);
}

#ifdef __SANITIZE_ADDRESS__
// A block that is handed out again at once would hide a stale pointer from the sanitizer, so it waits its turn.
void Retire(Shelves& shelves, std::size_t shelf, void* block) {
    struct Waiting {
        void* block;
        std::size_t shelf;
    };
    static std::array<Waiting, 2048> quarantine{};
    static std::size_t turn = 0;

    ASAN_POISON_MEMORY_REGION(block, std::size_t{1} << shelf);
    const Waiting longest = std::exchange(quarantine[turn++ % quarantine.size()], {block, shelf});
    if (longest.block != nullptr) Shelve(shelves, longest.shelf, longest.block);
}
#else
void Retire(Shelves& shelves, std::size_t shelf, void* block) { Shelve(shelves, shelf, block); }
#endif

void Restock(Shelves& shelves, std::size_t shelf) {
    if (shelves.slabsCutUp == shelves.slabs.size()) StockUp();
    auto* slab = static_cast<std::byte*>(shelves.slabs[shelves.slabsCutUp++]);
    const std::size_t blockBytes = std::size_t{1} << shelf;
    for (std::size_t end = kSlabBytes; end > 0; end -= blockBytes) Shelve(shelves, shelf, slab + end - blockBytes);
}

}  // namespace

void StockUp() {
    Shelves& shelves = TheShelves();
    while (shelves.slabs.size() < shelves.slabsCutUp + kSpareSlabs) shelves.slabs.push_back(::operator new(kSlabBytes));
}

void* Take(std::size_t bytes) {
    if (bytes > kLargestBlock) return ::operator new(bytes);
    Shelves& shelves = TheShelves();
    const std::size_t shelf = ShelfFor(bytes);
    if (shelves.bySize[shelf] == nullptr) Restock(shelves, shelf);
    FreeBlock* block = shelves.bySize[shelf];
    ASAN_UNPOISON_MEMORY_REGION(block, std::max(bytes, sizeof(FreeBlock)));
    shelves.bySize[shelf] = block->next;
    return block;
}

void GiveBack(void* block, std::size_t bytes) {
    if (bytes > kLargestBlock)
        ::operator delete(block);
    else
        Retire(TheShelves(), ShelfFor(bytes), block);
}

}  // namespace kv::Pool
