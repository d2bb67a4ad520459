/**
 * The parser adds closing brackets to an unfinished reply. Remove the brackets before comparing the
 * reply with the beginning of a complete one.
 */
const CLOSING_BRACKETS_PATTERN = /[\]}]+$/;

/**
 * If a model has written the same reply twice in a row, removes the second copy, even if the copy
 * is incomplete. Keeps single repeated pieces, because the role may repeat a message on purpose.
 */
export function removeSecondCopyOfReply<Piece>(pieces: Piece[]): Piece[] {
  if (pieces.length < 4) return pieces;
  const partTexts = pieces.map((part) => JSON.stringify(part));
  const copyStart = partTexts.indexOf(partTexts[0]!, 1);
  const isCopy =
    copyStart > 1 &&
    copyStart < pieces.length - 1 &&
    partTexts
      .join()
      .startsWith(partTexts.slice(copyStart).join().replace(CLOSING_BRACKETS_PATTERN, ''));
  return isCopy ? pieces.slice(0, copyStart) : pieces;
}
