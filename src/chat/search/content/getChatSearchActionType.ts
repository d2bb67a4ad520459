/**
 * Returns "sticker" if the user searches for the word "sticker" in their language, so that the
 * search finds all stickers. `stickerLabel` is that word in brackets.
 */
export function getChatSearchActionType(query: string, stickerLabel: string) {
  const stickerWord = stickerLabel.replace(/^\[/, '').replace(/\]$/, '').trim();
  return query.trim().toLowerCase() === stickerWord.toLowerCase()
    ? ('sticker' as const)
    : undefined;
}
