/** A time range in a chat's history, in milliseconds. It includes `from` and excludes `to`. */
export interface MessageTimeRange {
  from: number;
  to: number;
}

/** Adds a range, merges the ranges that overlap or touch, and sorts them, newest first. */
export function addTimeRange(
  ranges: readonly MessageTimeRange[],
  added: MessageTimeRange,
): MessageTimeRange[] {
  const isSeparate = ({ from, to }: MessageTimeRange) => to < added.from || from > added.to;
  const touchingRanges = ranges.filter((range) => !isSeparate(range));
  const mergedRange = {
    from: Math.min(added.from, ...touchingRanges.map(({ from }) => from)),
    to: Math.max(added.to, ...touchingRanges.map(({ to }) => to)),
  };
  return [...ranges.filter(isSeparate), mergedRange].sort((a, b) => b.to - a.to);
}

export const findDownloadedRangeAt = (
  ranges: readonly MessageTimeRange[],
  time: number,
): MessageTimeRange | undefined => ranges.find(({ from, to }) => from <= time && time < to);
