/*
 * Selects the newest messages of a chat for the history in a prompt. The old messages are left out in
 * segments of several messages, not one by one. So the histories of consecutive prompts usually begin
 * with the same messages, which the model can read from its cache.
 */

/** The maximum number of messages in a prompt's history. */
export const MAX_SEGMENTED_HISTORY_WINDOW = 30;

/**
 * Returns how many messages stay in the history when the oldest messages are left out.
 * `memoryCount` is the number that the user has chosen for the role.
 */
const getHistoryLengthAfterTrimming = (memoryCount: number): number =>
  Math.min(Math.max(Math.floor(memoryCount) || 1, 1), MAX_SEGMENTED_HISTORY_WINDOW);

/**
 * Returns the number of messages at which the history is shortened to `memoryCount` messages. If
 * `memoryCount` is `MAX_SEGMENTED_HISTORY_WINDOW` or more, the oldest messages are left out one by
 * one.
 */
export function getSegmentedHistoryWindowSize(memoryCount: number): number {
  const count = getHistoryLengthAfterTrimming(memoryCount);
  return Math.min(count + Math.max(Math.floor(count / 2), 10), MAX_SEGMENTED_HISTORY_WINDOW);
}

/**
 * Returns the index of the first message in the history. The index stays the same for several
 * requests, so that the model can read the beginning of the history from its cache.
 */
export function getSegmentedHistoryStartIndex(total: number, memoryCount: number): number {
  const count = getHistoryLengthAfterTrimming(memoryCount);
  const size = getSegmentedHistoryWindowSize(memoryCount);
  const step = size - count;
  if (total < size) return 0;
  return step === 0 ? Math.max(0, total - count) : Math.floor((total - count) / step) * step;
}

/**
 * Returns how many messages the history in a prompt contains. `total` is the number of messages in
 * the chat.
 */
export const getSegmentedHistoryWindowLength = (total: number, memoryCount: number): number =>
  total <= 0 ? 0 : total - getSegmentedHistoryStartIndex(total, memoryCount);

export const selectSegmentedHistoryWindow = <T>(messages: T[], memoryCount: number): T[] => {
  const start = getSegmentedHistoryStartIndex(messages.length, memoryCount);
  return start === 0 ? messages : messages.slice(start);
};
