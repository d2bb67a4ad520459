/**
 * Lets the app handle pending touches first, because running the loaded code blocks the thread for
 * a moment. Never retries, because the bundles of phones already contain all code.
 */
export async function importCodeChunkWithRetry<Piece>(
  importCodeChunk: () => Promise<Piece>,
): Promise<Piece> {
  await new Promise((resolve) => setTimeout(resolve));
  return importCodeChunk();
}
