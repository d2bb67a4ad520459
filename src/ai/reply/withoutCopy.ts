/** What closes the last piece, of which the rest may be cut off. */
const END = /(?<![\]}])[\]}]+$/;

/**
 * The pieces of an answer once, where a model wrote all of them again, perhaps not to the end. One
 * piece alone may really come again.
 */
export function withoutCopy<Piece>(pieces: Piece[]): Piece[] {
  if (pieces.length < 4) return pieces;
  const written = pieces.map((piece) => JSON.stringify(piece));
  const again = written.indexOf(written[0]!, 1);
  const isCopy =
    again > 1 &&
    again < pieces.length - 1 &&
    written.join().startsWith(written.slice(again).join().replace(END, ''));
  return isCopy ? pieces.slice(0, again) : pieces;
}
