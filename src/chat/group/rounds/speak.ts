import { throwIfAborted } from '@/core/events';
import { GROUP_DEFAULT_PAUSE_MS } from '../records/groupConstants';
import type { GroupRoundRequest, GroupRoundMessage } from './types';
import { pause } from './abortableWaits';

/**
 * Passes the messages of a round to `onSenderMessage` one by one, with pauses as if the members
 * were typing. Each turn contains the messages of one member. Rejects when the signal is aborted.
 */
export async function speak(
  turns: GroupRoundMessage[][],
  signal: AbortSignal,
  onSenderMessage: GroupRoundRequest['onSenderMessage'],
): Promise<void> {
  const { sentenceMin, sentenceMax, memberMin, memberMax } = GROUP_DEFAULT_PAUSE_MS;
  for (const [turnIndex, turn] of turns.entries()) {
    if (turnIndex > 0) await pause(signal, getRandomInteger(memberMin, memberMax));
    for (const [index, message] of turn.entries()) {
      if (index > 0) await pause(signal, getRandomInteger(sentenceMin, sentenceMax));
      throwIfAborted(signal);
      await onSenderMessage?.(message);
    }
  }
}

/** Returns an integer from `min` up to, but not including, `max`. */
const getRandomInteger = (min: number, max: number): number =>
  min + Math.floor(Math.random() * (max - min));
