import { getServerTime } from '@/core/api/serverTime';
import { i18n } from '@/core/i18n';
import { formatTime } from '@/core/i18n/formatTime';

const MINUTE_MS = 60_000;

/** Returns how long ago a moment was posted, or the date if that was more than two days ago. */
export function formatMomentTime(createdAt: number): string {
  const minutes = Math.trunc((getServerTime() - createdAt) / MINUTE_MS);
  // Show at least one minute. The time may even be in the future, if the device's clock was set
  // back.
  if (minutes < 60) return i18n.t('{{count}}分钟前', { count: Math.max(1, minutes) });
  const hours = Math.trunc(minutes / 60);
  if (hours === 1) return i18n.t('一小时前');
  if (hours < 24) return i18n.t('{{count}}小时前', { count: hours });
  const days = Math.trunc(hours / 24);
  if (days === 1) return i18n.t('一天前');
  if (days === 2) return i18n.t('两天前');
  return formatTime(new Date(createdAt), 'YYYY/MM/DD');
}
