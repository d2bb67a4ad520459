import { bypassScriptCache, reloadPageIfOutdated } from './staleScripts';

const RETRY_DELAY_MS = 2000;

/**
 * Loads a part of the app over the network. `load` contains the dynamic import. If there is no
 * network, retries until it succeeds. Rejects if the part was loaded but is broken.
 */
export async function importCodeChunkWithRetry<Piece>(load: () => Promise<Piece>): Promise<Piece> {
  for (;;) {
    try {
      return await load();
    } catch (error) {
      // Check for a new release after any error, because some servers respond with a web page if a
      // script does not exist any more. If this reloads the page, the rest of this function has no
      // effect.
      await reloadPageIfOutdated();
      const isNetworkError = (error as Error).name === 'AsyncRequireError';
      if (!isNetworkError) {
        bypassScriptCache();
        throw error;
      }
    }
    await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
  }
}
