/** A phone has the whole app in its bundle. */
export const loadPiece = <Piece>(read: () => Promise<Piece>): Promise<Piece> => read();
