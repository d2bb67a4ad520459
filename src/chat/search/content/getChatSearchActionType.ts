/** Whoever searches for the word "sticker" wants all stickers, and not what was said about them. */
export function getChatSearchActionType(query: string, stickerLabel: string) {
  const word = stickerLabel.replace(/^\[/, '').replace(/\]$/, '').trim();
  return query.trim().toLowerCase() === word.toLowerCase() ? ('sticker' as const) : undefined;
}
