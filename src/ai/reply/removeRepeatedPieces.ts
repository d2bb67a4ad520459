/**
 * Matches the closing brackets of a JSON text. Without these brackets, a piece that was cut off is
 * equal to the beginning of the complete piece.
 */
const CLOSING_BRACKETS_PATTERN = /(?<![\]}])[\]}]+$/;

/**
 * If a model has written a whole reply twice, removes the copy, which may be incomplete. A single
 * repeated piece stays, because the role may repeat it on purpose.
 */
export function removeRepeatedPieces<Piece>(pieces: Piece[]): Piece[] {
  if (pieces.length < 4) return pieces;
  const pieceTexts = pieces.map((piece) => JSON.stringify(piece));
  const copyStart = pieceTexts.indexOf(pieceTexts[0]!, 1);
  const isCopy =
    copyStart > 1 &&
    copyStart < pieces.length - 1 &&
    pieceTexts
      .join()
      .startsWith(pieceTexts.slice(copyStart).join().replace(CLOSING_BRACKETS_PATTERN, ''));
  return isCopy ? pieces.slice(0, copyStart) : pieces;
}
