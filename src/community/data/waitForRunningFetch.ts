import type { QueryClient, QueryKey } from '@tanstack/react-query';

/**
 * Waits for the request that is loading a cache entry, if there is one. Call this before storing a
 * change that the server has accepted: if the request began earlier, its response would overwrite
 * the change. Never rejects. If the request hangs, so does this function.
 */
export async function waitForRunningFetch(cache: QueryClient, queryKey: QueryKey): Promise<void> {
  const query = cache.getQueryCache().find({ queryKey });
  await query?.promise?.catch(() => undefined);
}
