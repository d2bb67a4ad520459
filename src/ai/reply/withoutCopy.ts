/** What closes a piece. It stands elsewhere where the piece was cut off. */
const END = /"?(?<![\]}])[\]}]*$/;

/**
 * The pieces of an answer once, where a model wrote all of them again, perhaps not to the end. One
 * piece alone may really come again.
 */
export function withoutCopy<Piece>(pieces: Piece[]): Piece[] {
  if (pieces.length < 4) return pieces;
  const written = pieces.map((piece) => JSON.stringify(piece));
  const again = written.indexOf(written[0]!, 1);
  const copy = written.slice(again).map((piece) => piece.replace(END, ''));
  const isCopy =
    again > 1 && copy.length > 1 && copy.every((piece, i) => written[i]!.startsWith(piece));
  return isCopy ? pieces.slice(0, again) : pieces;
}
