/*
 * Checks the order in which an OrderedDictionary lists its keys and in which an LruCache gives up
 * its entries. With accessOrder, a read moves a key to the end. The cache evicts what was used
 * longest ago until the sizes fit its limit, and tells entryEvicted. ContainsKey counts as no use
 * in either.
 */
#include "game/base/inst/LruCache.h"

using namespace game;

namespace {
template <class Dictionary>
std::string Keys(const Dictionary& dictionary) {
  std::string keys;
  for (const auto& [key, value] : dictionary) keys += key;
  return keys;
}

struct CacheOfTexts : LruCache<char, std::string> {
  using LruCache::LruCache;
  int SizeOf(const char&, const std::string& text) const override { return static_cast<int>(text.size()); }
};
}  // namespace

TEST(OrderedDictionary, KeepsItsOrder) {
  for (bool accessOrder : {false, true}) {
    OrderedDictionary<char, int> dictionary(accessOrder);
    for (char key : {'a', 'b', 'c'}) dictionary.Set(key, key);
    EXPECT_EQ(*dictionary.TryGetValue('a'), 'a');
    EXPECT_FALSE(dictionary.TryGetValue('x'));
    EXPECT_TRUE(dictionary.ContainsKey('b'));
    EXPECT_EQ(Keys(dictionary), accessOrder ? "bca" : "abc");
    // Set moves a key that is already there to the end in both modes: abc becomes acb, bca becomes
    // cab.
    dictionary.Set('b', 0);
    EXPECT_EQ(Keys(dictionary), accessOrder ? "cab" : "acb");
    EXPECT_TRUE(dictionary.Remove('a'));
    EXPECT_FALSE(dictionary.Remove('a'));
    EXPECT_EQ(dictionary.Eldest().first, 'c');
    EXPECT_EQ(dictionary.Count(), 2);
  }
}

TEST(LruCache, EvictsWhatWasUsedLongestAgo) {
  LruCache<char, int> cache(3);
  std::string evicted;
  cache.entryEvicted = [&](char key, int) { evicted += key; };
  for (char key : {'a', 'b', 'c'}) cache.Put(key, key);
  EXPECT_TRUE(cache.Get('a'));
  EXPECT_FALSE(cache.Get('x'));
  EXPECT_TRUE(cache.ContainsKey('b'));  // no use
  cache.Put('d', 'd');
  EXPECT_EQ(evicted, "b");
  EXPECT_EQ(cache.Put('c', 0), 'c');  // replaced, not evicted
  EXPECT_EQ(cache.Remove('a'), 'a');
  EXPECT_EQ(cache.Remove('a'), std::nullopt);
  EXPECT_EQ(evicted, "b");
  EXPECT_EQ(cache.ToString(), "LruCache[maxSize=3,hits=2,misses=2,hitRate=50]");

  // A smaller limit evicts nothing by itself. The next Put does, down to the new entry: d, c, then
  // e.
  cache.SetMaxSize(0);
  EXPECT_EQ(cache.Size(), 2);
  cache.Put('e', 'e');
  EXPECT_EQ(evicted, "bdce");
  EXPECT_EQ(cache.Size(), 0);
}

TEST(LruCache, WeighsItsEntries) {
  CacheOfTexts cache(10);
  cache.Put('a', "12345");
  cache.Put('b', "123");
  cache.Put('a', "1234567");
  EXPECT_EQ(cache.Size(), 10);
  // This makes 11, over the limit of 10, so b, unused the longest, goes: 11 - 3 = 8.
  cache.Put('c', "1");
  EXPECT_FALSE(cache.ContainsKey('b'));
  EXPECT_EQ(cache.Size(), 8);
  EXPECT_FALSE(cache.EvictAllByStep(1));
  EXPECT_EQ(cache.Size(), 1);
  EXPECT_TRUE(cache.EvictAllByStep(1));
}

TEST(LruCache, AHandlerMayUseTheCache) {
  LruCache<char, int> cache(2);
  cache.entryEvicted = [&](char key, int) {
    // Putting c evicts a, and the handler adds z in the middle of that. The cache then has to let
    // b go too, which leaves c and z.
    if (key == 'a') cache.Put('z', 0);
  };
  for (char key : {'a', 'b', 'c'}) cache.Put(key, key);
  EXPECT_EQ(cache.Size(), 2);
  EXPECT_TRUE(cache.ContainsKey('z') && cache.ContainsKey('c'));
}
