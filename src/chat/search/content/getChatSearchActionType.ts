/**
 * Returns "sticker" if the user searches for the word "sticker" itself. The search then finds
 * stickers instead of texts.
 */
export function getChatSearchActionType(query: string, stickerLabel: string) {
  const stickerWord = stickerLabel.replace(/^\[/, '').replace(/\]$/, '').trim();
  return query.trim().toLowerCase() === stickerWord.toLowerCase()
    ? ('sticker' as const)
    : undefined;
}
