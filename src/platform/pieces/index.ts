/** A phone has the whole app in its bundle. What the user did meanwhile is answered first. */
export async function loadPiece<Piece>(read: () => Promise<Piece>): Promise<Piece> {
  await new Promise((resolve) => setTimeout(resolve));
  return read();
}
