/** Three days stand where the festival's card has room for their rewards. */
const THREE_DAYS = [0, 20, 50, 100];

const toWhole = (value: number) => Math.floor(Number.isFinite(value) ? value : 0);

/** How far along the track a day stands. */
export function midAutumnProgressPercent(day: number, total = 3): number {
  const days = Math.max(1, toWhole(total));
  const done = Math.min(days, Math.max(0, toWhole(day)));
  return days === 3 ? THREE_DAYS[done]! : Math.round((done / days) * 100);
}
