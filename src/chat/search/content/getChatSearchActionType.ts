/**
 * Returns "sticker" if the query is the word "sticker" in the user's language. The search then
 * finds all stickers instead of texts.
 */
export function getChatSearchActionType(query: string, stickerLabel: string) {
  const stickerWord = stickerLabel.replace(/^\[/, '').replace(/\]$/, '').trim();
  return query.trim().toLowerCase() === stickerWord.toLowerCase()
    ? ('sticker' as const)
    : undefined;
}
