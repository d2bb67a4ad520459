/**
 * The positions on the progress bar after 0, 1, 2 and 3 days of a three-day campaign, in percent.
 * The distances leave space for the rewards.
 */
const THREE_DAY_PROGRESS_PERCENTS = [0, 20, 50, 100];

const toWholeNumber = (value: number) => Math.floor(Number.isFinite(value) ? value : 0);

/** Returns the position of a day on the progress bar, in percent. */
export function midAutumnProgressPercent(day: number, total = 3): number {
  const days = Math.max(1, toWholeNumber(total));
  const completedDays = Math.min(days, Math.max(0, toWholeNumber(day)));
  return days === 3
    ? THREE_DAY_PROGRESS_PERCENTS[completedDays]!
    : Math.round((completedDays / days) * 100);
}
