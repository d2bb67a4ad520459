/**
 * Loads a part of the app that is not needed at start-up. Phones have the whole app in their bundle,
 * but running a part of it blocks the thread, so pending touches are handled first.
 */
export async function importLazily<Piece>(load: () => Promise<Piece>): Promise<Piece> {
  await new Promise((resolve) => setTimeout(resolve));
  return load();
}
