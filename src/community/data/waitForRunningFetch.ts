import type { QueryClient, QueryKey } from '@tanstack/react-query';

/**
 * Waits until a cache entry is no longer being loaded. Call this before storing a change in the
 * cache. Otherwise, the response of an older request could overwrite the change. Never rejects.
 */
export async function waitForRunningFetch(cache: QueryClient, queryKey: QueryKey): Promise<void> {
  const query = cache.getQueryCache().find({ queryKey });
  await query?.promise?.catch(() => undefined);
}
