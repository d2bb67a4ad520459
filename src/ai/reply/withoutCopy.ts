/** The closing brackets of the last piece. They are missing if the copy was cut off. */
const END = /(?<![\]}])[\]}]+$/;

/**
 * Removes the copy if a model has written all pieces of a reply twice, even if the copy is cut off.
 * A single piece may be repeated on purpose.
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
