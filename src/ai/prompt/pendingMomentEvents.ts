/**
 * A post, like or comment by the user in the moments feed, to which the role has not reacted yet.
 */
export interface PendingMomentEvent {
  type: 'new_moment' | 'moment_like' | 'moment_comment';
  momentId: string;
  momentContent: string;
  /** The text of the comment, if the user has written one. */
  commentContent?: string;
  commentId?: string;
  timestamp?: number;
}

const toUnicodeEscape = (char: string) =>
  `\\u${char.charCodeAt(0).toString(16).toUpperCase().padStart(4, '0')}`;

/** Escapes user-written text, so that the text cannot add lines or tags to the prompt. */
export const encodePromptDataValue = (value: string | undefined): string =>
  JSON.stringify(value ?? '')
    .slice(1, -1)
    .replace(/[&<>\u2028\u2029]/g, toUnicodeEscape);

function describePendingMomentEvent(event: PendingMomentEvent): string {
  const moment = encodePromptDataValue(event.momentContent);
  const momentId = encodePromptDataValue(event.momentId);
  if (event.type === 'new_moment') {
    return `【对方新动态】"${moment}" (ID: ${momentId}) -> 请在 reflection 中回应这条动态`;
  }
  if (event.type === 'moment_like') return '';
  const comment = encodePromptDataValue(event.commentContent);
  const commentId = event.commentId ? `, 评论ID: ${encodePromptDataValue(event.commentId)}` : '';
  return `【对方评论了你】"${comment}" (针对动态: ${moment}, 动态ID: ${momentId}${commentId}) -> 请在 reflection 中用 reply_to 回复这条评论`;
}

/**
 * Lists the events to which the role should react, with their numbers. Likes need no reaction and
 * are left out, so the numbers may have gaps.
 */
export const buildPendingEventsSection = (events: readonly PendingMomentEvent[]): string =>
  events
    .map((event, i) => ({ number: i + 1, text: describePendingMomentEvent(event) }))
    .filter(({ text }) => text)
    .map(({ number, text }) => `${number}. ${text}`)
    .join('\n');
