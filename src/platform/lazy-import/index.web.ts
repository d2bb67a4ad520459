import { bypassScriptCache } from './bypassScriptCache';
import { reloadPageIfOutdated } from './reloadPageIfOutdated';

const RETRY_DELAY_MS = 2000;

/**
 * Loads a code chunk with `load`, which contains the dynamic import. Retries failed downloads until
 * one succeeds. Rejects if the downloaded code is invalid or throws an error.
 */
export async function importCodeChunkWithRetry<Piece>(load: () => Promise<Piece>): Promise<Piece> {
  for (;;) {
    try {
      return await load();
    } catch (error) {
      // The script may be missing because the server has a new release. Check this after every
      // error, because some servers return a web page instead of an error for a missing script.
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
