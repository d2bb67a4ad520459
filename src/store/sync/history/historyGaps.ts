import type { MessageTimeRange } from '../../messages/timeRanges';
import type { FetchedBackendMessage } from '../serverTypes';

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
 * Returns the time of a message plus 1 ms. A request for messages before that time also returns
 * other messages from the same millisecond.
 */
export const getTimeJustAfterMessage = (message: FetchedBackendMessage | undefined): number =>
  (message?.clientMessageTs ?? 0) + 1;

/**
 * Returns the time range that a page covers without gaps. `messages` are sorted newest first. The
 * range of the newest page ends at its newest message, because newer messages may still arrive.
 */
export function getPageTimeRange(
  messages: readonly FetchedBackendMessage[],
  { requestedTime, isOldest }: { requestedTime: number; isOldest: boolean },
): MessageTimeRange {
  const from = isOldest ? 0 : getTimeJustAfterMessage(messages.at(-1));
  const isNewest = requestedTime === Infinity;
  const to = isNewest ? Math.max(from, getTimeJustAfterMessage(messages[0])) : requestedTime;
  return { from, to };
}

/**
 * Returns the newest gap in the part of the chat that is shown, or undefined if there is no gap. A
 * gap is a time range whose messages have not been fetched yet.
 */
export function findGapInShownRange(
  shown: MessageTimeRange,
  fetchedRanges: readonly MessageTimeRange[],
): MessageTimeRange | undefined {
  const fetched = fetchedRanges.find(({ from, to }) => from < shown.to && shown.to <= to);
  const gapEnd = fetched?.from ?? shown.to;
  // `gapEnd` is usually 1 ms after the oldest fetched message, because the server may have more
  // messages from the same millisecond. Subtract 1 ms to get the time of that message.
  const isComplete = gapEnd - 1 <= shown.from;
  return isComplete ? undefined : { from: shown.from, to: gapEnd };
}

/**
 * Returns the newest gap between `storedRanges`, or undefined if there is no gap. The ranges must
 * be sorted newest first. Interrupted fetches leave such gaps.
 */
export function findGapBetweenStoredRanges(
  storedRanges: readonly MessageTimeRange[],
): MessageTimeRange | undefined {
  const [newestRange, olderRange] = storedRanges;
  return newestRange && olderRange && { from: olderRange.to, to: newestRange.from };
}
