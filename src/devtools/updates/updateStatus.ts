/**
 * Defines the steps of the update process and turns a step into the label and tone of its badge.
 * The `Record` below requires a badge for each status, so a new status must get one too.
 */
export type AppUpdateStatus =
  | 'idle'
  | 'checking'
  | 'upToDate'
  | 'updateAvailable'
  | 'downloading'
  | 'ready'
  | 'reloading'
  | 'error';

export interface Badge {
  label: string;
  tone: 'neutral' | 'active' | 'success' | 'warning' | 'danger';
}

const STATUS_BADGES: Record<AppUpdateStatus, Badge> = {
  idle: { label: '未检测', tone: 'neutral' },
  checking: { label: '正在检测', tone: 'active' },
  upToDate: { label: '当前已是最新版本', tone: 'success' },
  updateAvailable: { label: '发现可用更新', tone: 'warning' },
  downloading: { label: '正在下载', tone: 'active' },
  ready: { label: '更新已下载，等待重启', tone: 'success' },
  reloading: { label: '正在重启应用', tone: 'active' },
  error: { label: '更新流程失败', tone: 'danger' },
};

/**
 * Limits the progress to 0–1 before rounding, so 1.2 gives 100 and -0.1 gives 0.
 */
export const toPercent = (progress: number): number =>
  Math.round(Math.min(1, Math.max(0, progress)) * 100);

/**
 * Adds the percentage only while downloading: 0.5 gives '正在下载 50%'. It returns a new object, so
 * the shared table stays unchanged.
 */
export function getUpdateStatusBadge(status: AppUpdateStatus, progress: number): Badge {
  const { label, tone } = STATUS_BADGES[status];
  return { label: status === 'downloading' ? `${label} ${toPercent(progress)}%` : label, tone };
}
