/** The size in units of a thousand; only more than a whole megabyte is told in megabytes. */
export function formatFileSize(bytes: number): string {
  const kilobytes = bytes / 1000;
  const megabytes = kilobytes / 1000;
  return megabytes > 1 ? `${megabytes.toFixed(2)}MB` : `${kilobytes.toFixed(1)}kB`;
}
