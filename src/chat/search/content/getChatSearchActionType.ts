/**
 * Returns "sticker" if the query is the word "sticker" in the user's language, so that the search
 * finds all stickers. Returns undefined for all other queries.
 */
export function getChatSearchActionType(query: string, stickerLabel: string) {
  const stickerWord = stickerLabel.replace(/^\[/, '').replace(/\]$/, '').trim();
  return query.trim().toLowerCase() === stickerWord.toLowerCase()
    ? ('sticker' as const)
    : undefined;
}
