/**
 * Matches the closing brackets at the end of a JSON text. Without these brackets, an incomplete
 * copy of a text can be compared with the beginning of that text.
 */
const CLOSING_BRACKETS_PATTERN = /(?<![\]}])[\]}]+$/;

/**
 * If a model has written the same reply twice in a row, removes the second copy, even if the copy
 * is incomplete. Keeps single repeated pieces, because the role may repeat a message on purpose.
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
