/** The widget has no dictionaries, so these texts stay as they are in every language. */
const PREVIEWS: Record<string, string> = {
  voice_message: '[對方發送了一條語音]',
  text_empty: '[暫無消息]',
  sticker: '[對方發送了一張貼紙]',
  user_image: '[對方發送了一張圖片]',
  tap: '[對方拍了拍你]',
};

export function getMessagePreview(type: string | undefined, message: string | undefined): string {
  if (type === 'transfer') return `[轉帳]${message ?? ''}`;
  return PREVIEWS[type ?? ''] ?? message ?? '';
}
