type Translate = (key: string) => string;

/** The status "online", which users have until they choose another status. A translation key. */
export const ONLINE_STATUS_KEY = '在线';

/** "Online" in Simplified Chinese, which is the text of the key, and in Traditional Chinese. */
const STATUSES_MEANING_ONLINE = [ONLINE_STATUS_KEY, '在線'];

export const isDefaultOnlineStatus = (status: string): boolean =>
  STATUSES_MEANING_ONLINE.includes(status.trim());

export function formatStatus(status: string, translate: Translate): string | undefined {
  if (isDefaultOnlineStatus(status)) return translate(ONLINE_STATUS_KEY);
  return status.trim() || undefined;
}

/**
 * Returns the text with which the status editor opens: the user's status, or the translated default
 * status.
 */
export const initialStatus = (status: string, translate: Translate): string =>
  formatStatus(status, translate) ?? translate(ONLINE_STATUS_KEY);
