/** From 120 for two seconds to 220 for a minute. */
export function getPillWidth(seconds = 0): number {
  const share = (Math.ceil(seconds) - 2) / 58;
  return 120 + Math.ceil(Math.min(1, Math.max(0, share)) * 100);
}
