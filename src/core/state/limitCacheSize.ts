/** Cuts a map that grew past `max` entries to the `keep` that were first written last. */
export function limitCacheSize<T>(
  cache: Record<string, T>,
  keep = 100,
  max = 500,
): Record<string, T> {
  const entries = Object.entries(cache);
  return entries.length <= max ? cache : Object.fromEntries(entries.slice(-keep));
}
