type Translate = (key: string) => string;

/** The status of everybody who has not written one. */
export const ONLINE_STATUS_KEY = '在线';

const DEFAULTS = [ONLINE_STATUS_KEY, '在線'];

export const isDefaultOnlineStatus = (status: string): boolean => DEFAULTS.includes(status.trim());

/** The status as it is shown; the default one speaks the user's language. */
export function formatStatus(status: string, translate: Translate): string | undefined {
  if (isDefaultOnlineStatus(status)) return translate(ONLINE_STATUS_KEY);
  return status.trim() || undefined;
}

/** What the editor starts with. */
export const initialStatus = (status: string, translate: Translate): string =>
  formatStatus(status, translate) ?? translate(ONLINE_STATUS_KEY);
