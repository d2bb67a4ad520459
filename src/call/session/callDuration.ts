export const getElapsedCallDurationSeconds = (connectedAt = 0, now = Date.now()): number =>
  connectedAt > 0 ? Math.max(0, Math.floor((now - connectedAt) / 1000)) : 0;

/** Formats a number of seconds, for example 247 as "04:07" and 3847 as "01:04:07". */
export function formatCallDuration(duration: number): string {
  const seconds = Math.max(0, Math.floor(duration));
  const hours = Math.floor(seconds / 3600);
  const parts = [Math.floor((seconds % 3600) / 60), seconds % 60];
  return (hours > 0 ? [hours, ...parts] : parts)
    .map((part) => String(part).padStart(2, '0'))
    .join(':');
}
