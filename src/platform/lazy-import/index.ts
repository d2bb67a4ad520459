/**
 * Loads a part of the app that is not needed at start-up. On phones, the bundle already contains
 * this part, but running it blocks the thread for a moment. So pending touches are handled first.
 */
export async function importLazily<Piece>(load: () => Promise<Piece>): Promise<Piece> {
  await new Promise((resolve) => setTimeout(resolve));
  return load();
}
