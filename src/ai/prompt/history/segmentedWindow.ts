/** The most messages that a history window holds. */
export const MAX_SEGMENTED_HISTORY_WINDOW = 30;

/** The least messages of the window, whatever the role's setting says. */
const clampCount = (memoryCount: number): number =>
  Math.min(Math.max(Math.floor(memoryCount) || 1, 1), MAX_SEGMENTED_HISTORY_WINDOW);

/** From this many messages on, the window no longer holds the whole chat. */
export function getSegmentedHistoryWindowSize(memoryCount: number): number {
  const count = clampCount(memoryCount);
  return Math.min(count + Math.max(Math.floor(count / 2), 10), MAX_SEGMENTED_HISTORY_WINDOW);
}

/**
 * Where the window begins. It moves forward in steps, so that several turns in a row share their
 * oldest messages, and the model its work on them.
 */
export function getSegmentedHistoryStartIndex(total: number, memoryCount: number): number {
  const count = clampCount(memoryCount);
  const size = getSegmentedHistoryWindowSize(memoryCount);
  const step = size - count;
  if (total < size) return 0;
  return step === 0 ? Math.max(0, total - count) : Math.floor((total - count) / step) * step;
}

export const getSegmentedHistoryWindowLength = (total: number, memoryCount: number): number =>
  total <= 0 ? 0 : total - getSegmentedHistoryStartIndex(total, memoryCount);

export const selectSegmentedHistoryWindow = <T>(messages: T[], memoryCount: number): T[] => {
  const start = getSegmentedHistoryStartIndex(messages.length, memoryCount);
  return start === 0 ? messages : messages.slice(start);
};
