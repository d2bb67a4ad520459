/** Formats a size in decimal units. Sizes up to one megabyte are shown in kilobytes. */
export function formatFileSize(bytes: number): string {
  const kilobytes = bytes / 1000;
  const megabytes = kilobytes / 1000;
  return megabytes > 1 ? `${megabytes.toFixed(2)}MB` : `${kilobytes.toFixed(1)}kB`;
}
