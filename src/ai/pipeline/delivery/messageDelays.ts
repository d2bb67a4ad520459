import { tryParse } from '@/core/app';
import type { LocalMessage } from '@/model';
import {
  BASE_DELAY_MS,
  CHARS_PER_SECOND,
  MAX_TEXT_DELAY_MS,
  NON_TEXT_DELAY_MS,
} from './chatConstants';

/**
 * Returns the simulated typing time of a message, in milliseconds. The first message of a reply has
 * no delay, since the user has already waited for the reply.
 */
export function calculateMessageDelay(index: number, length: number): number {
  if (index <= 0 || length <= 0) return 0;
  const typing = Math.round((length / CHARS_PER_SECOND) * 1000);
  return Math.min(Math.max(typing, BASE_DELAY_MS), MAX_TEXT_DELAY_MS);
}

function getTypingDelay({ content }: LocalMessage, index: number): number {
  const action = tryParse(content) as { type?: unknown; content?: unknown } | null;
  if (typeof action !== 'object' || !action) return 0;
  if (action.type !== 'text') return NON_TEXT_DELAY_MS;
  return calculateMessageDelay(
    index,
    typeof action.content === 'string' ? action.content.length : 0,
  );
}

/**
 * Returns when each message appears, in milliseconds after the app begins to show the reply. A text
 * at the beginning has no delay, unless `followsOtherReply` is set.
 */
export function calculateMessageDelays(
  messages: readonly LocalMessage[],
  { followsOtherReply = false } = {},
): number[] {
  const firstIndex = followsOtherReply ? 1 : 0;
  let offset = 0;
  return messages.map(
    (message, position) => (offset += getTypingDelay(message, firstIndex + position)),
  );
}
