const KB = 1024;
const MB = KB * KB;

export function formatBytes(size?: number): string {
  if (size === undefined || !Number.isFinite(size)) return '--';
  if (size < KB) return `${size} B`;
  return size < MB ? `${(size / KB).toFixed(1)} KB` : `${(size / MB).toFixed(1)} MB`;
}
