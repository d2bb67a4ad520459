/** If a cache has more than `max` entries, keeps only the `keep` entries that were added last. */
export function limitCacheSize<T>(
  cache: Record<string, T>,
  keep = 100,
  max = 500,
): Record<string, T> {
  const entries = Object.entries(cache);
  return entries.length <= max ? cache : Object.fromEntries(entries.slice(-keep));
}
