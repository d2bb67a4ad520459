import type { MessageTimeRange } from '../../messages/downloadedHistoryRanges';
import type { ServerMessage } from '../serverTypes';

/*
 * Decides which messages of a chat must still be fetched.
 *
 * The server returns the messages from before a given time. Several messages can have the same
 * time, and a page can end between them. So the range of a page begins 1 ms after its oldest
 * message, and the next request includes the time of that message once more. Example: the messages
 * of a chat have the times 100, 200, 200 and 300. If the newest page contains the last two, its
 * range is 201 to 301, and the next request asks for the messages from before 201.
 */

/**
 * Returns the time 1 ms after a message. The range of a page begins 1 ms after its oldest message,
 * because the next page can contain more messages from the same millisecond.
 */
export const getMessageTimePlusOneMs = (message: ServerMessage | undefined): number =>
  (message?.clientMessageTs ?? 0) + 1;

/**
 * Returns the time range in which a page contains all messages. `messages` are sorted newest first.
 * The range of the newest page ends with its newest message, because more messages can arrive at
 * any time.
 */
export function getPageTimeRange(
  messages: readonly ServerMessage[],
  { requestedTime, isOldest }: { requestedTime: number; isOldest: boolean },
): MessageTimeRange {
  const from = isOldest ? 0 : getMessageTimePlusOneMs(messages.at(-1));
  const isNewest = requestedTime === Infinity;
  const to = isNewest ? Math.max(from, getMessageTimePlusOneMs(messages[0])) : requestedTime;
  return { from, to };
}

/**
 * Returns the end of the newest gap in the messages that the chat shows, so that the caller can
 * fetch the page before that time. Returns undefined if no messages are missing.
 */
export function findGapInShownRange(
  shown: MessageTimeRange,
  fetchedRanges: readonly MessageTimeRange[],
): number | undefined {
  const fetched = fetchedRanges.find(({ from, to }) => from < shown.to && shown.to <= to);
  const gapEnd = fetched?.from ?? shown.to;
  // `fetched.from` is 1 ms later than the oldest fetched message, so subtract 1 ms to get the time
  // of that message.
  const isComplete = gapEnd - 1 <= shown.from;
  return isComplete ? undefined : gapEnd;
}

/**
 * Finds the gap between the newest messages and the older messages on this device, and returns the
 * end of the gap. Such a gap remains if an earlier fetch was interrupted. Returns undefined if
 * there is no gap. `storedRanges` are sorted newest first.
 */
export function findGapBetweenStoredRanges(
  storedRanges: readonly MessageTimeRange[],
): number | undefined {
  const [newestRange, olderRange] = storedRanges;
  return olderRange ? newestRange?.from : undefined;
}
