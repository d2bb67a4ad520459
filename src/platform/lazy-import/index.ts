/**
 * Loads a part of the app that is not needed at start-up. On phones, the bundle already contains
 * this part, but running its code blocks the thread for a moment. So this function first lets the
 * app handle pending touches.
 */
export async function importCodeChunkWithRetry<Piece>(
  importCodeChunk: () => Promise<Piece>,
): Promise<Piece> {
  await new Promise((resolve) => setTimeout(resolve));
  return importCodeChunk();
}
