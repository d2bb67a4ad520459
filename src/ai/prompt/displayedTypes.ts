/** The kinds of action that a chat shows as messages. */
export const SUPPORT_DISPLAY_MESSAGE_TYPES: ReadonlySet<string> = new Set([
  'text',
  'transfer',
  'red_packet',
  'call_record',
  'user_image',
  'voice_message',
  'recalled_message',
  'sticker',
  'pat_user',
  'tap',
  'gift',
]);
