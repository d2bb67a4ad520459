/**
 * Returns "sticker" if the user searches for the word "sticker" itself, to find stickers instead of
 * texts.
 */
export function getChatSearchActionType(query: string, stickerLabel: string) {
  const word = stickerLabel.replace(/^\[/, '').replace(/\]$/, '').trim();
  return query.trim().toLowerCase() === word.toLowerCase() ? ('sticker' as const) : undefined;
}
