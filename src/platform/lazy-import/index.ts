/**
 * Loads a part of the app that is not needed at start-up. On phones, it is already in the bundle,
 * but running it blocks the thread for a moment. So this first lets the app handle pending touches.
 */
export async function importLazily<Piece>(load: () => Promise<Piece>): Promise<Piece> {
  await new Promise((resolve) => setTimeout(resolve));
  return load();
}
