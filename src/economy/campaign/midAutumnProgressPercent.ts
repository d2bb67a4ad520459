/**
 * The positions after 0 to 3 days of a three-day campaign, in percent. They leave space for the
 * rewards.
 */
const THREE_DAYS = [0, 20, 50, 100];

const toWhole = (value: number) => Math.floor(Number.isFinite(value) ? value : 0);

/** Returns the position of a day on the track, in percent. */
export function midAutumnProgressPercent(day: number, total = 3): number {
  const days = Math.max(1, toWhole(total));
  const done = Math.min(days, Math.max(0, toWhole(day)));
  return days === 3 ? THREE_DAYS[done]! : Math.round((done / days) * 100);
}
