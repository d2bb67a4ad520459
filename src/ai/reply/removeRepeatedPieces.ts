/** The closing brackets of the last piece. They are missing if the copy was cut off. */
const CLOSING_BRACKETS = /(?<![\]}])[\]}]+$/;

/**
 * Removes the copy if a model has written all pieces of a reply twice, even if the copy is cut off.
 * A single piece may be repeated on purpose.
 */
export function removeRepeatedPieces<Piece>(pieces: Piece[]): Piece[] {
  if (pieces.length < 4) return pieces;
  const pieceTexts = pieces.map((piece) => JSON.stringify(piece));
  const copyStart = pieceTexts.indexOf(pieceTexts[0]!, 1);
  const isCopy =
    copyStart > 1 &&
    copyStart < pieces.length - 1 &&
    pieceTexts.join().startsWith(pieceTexts.slice(copyStart).join().replace(CLOSING_BRACKETS, ''));
  return isCopy ? pieces.slice(0, copyStart) : pieces;
}
