/**
 * Formats a byte count for display, in steps of 1024.
 */
const BYTES_PER_KB = 1024;
const BYTES_PER_MB = BYTES_PER_KB * BYTES_PER_KB;

export function formatBytes(size?: number): string {
  if (size === undefined || !Number.isFinite(size)) return '--';
  if (size < BYTES_PER_KB) return `${size} B`;
  // The unit is chosen before rounding, so 1048575 becomes '1024.0 KB'.
  return size < BYTES_PER_MB
    ? `${(size / BYTES_PER_KB).toFixed(1)} KB`
    : `${(size / BYTES_PER_MB).toFixed(1)} MB`;
}
