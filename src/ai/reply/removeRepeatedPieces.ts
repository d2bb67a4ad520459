/**
 * Matches closing brackets at the end of a text. Ignore these brackets when comparing two pieces,
 * because a piece that was cut off has none.
 */
const CLOSING_BRACKETS_PATTERN = /(?<![\]}])[\]}]+$/;

/**
 * If a model has written all pieces of a reply twice, removes the copy, even if it is cut off.
 * Keeps a single repeated piece, which may be intended.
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
