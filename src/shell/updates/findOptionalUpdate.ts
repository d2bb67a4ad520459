import { compareVersion } from '@/core/app';
import { i18n } from '@/core/i18n';
import { getChangelog, type AppVersionInfo } from '@/core/remote-config';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { settings } from '@/platform/settings';

const DAY_MS = 86_400_000;

const getDefaultUpdateLink = () =>
  `${settings.siteUrl.replace(/\/$/, '')}/?utm_source=app&utm_campaign=version_update`;

function wasUpdateShownInLast24Hours(): boolean {
  const shownAt = Number(SyncStorage.getItem(STORAGE_KEYS.APP_CHANGELOG)) || 0;
  // Use the absolute value, because the age is negative if the device's clock was set back.
  return Math.abs(Date.now() - shownAt) < DAY_MS;
}

/**
 * Returns the texts and the link for an optional app update, at most once in 24 hours. Never
 * rejects.
 */
export async function findOptionalUpdate(): Promise<AppVersionInfo | undefined> {
  // Ignore errors: the update is optional, and the app checks again at the next start.
  const changelog = await getChangelog().catch(() => undefined);
  if (!changelog?.version || changelog.forceUpdate) return undefined;
  const isNewer = compareVersion(changelog.version) === 1;
  if (!isNewer || wasUpdateShownInLast24Hours()) return undefined;
  SyncStorage.trySetItem(STORAGE_KEYS.APP_CHANGELOG, String(Date.now()));
  const texts = changelog.description ?? {
    title: i18n.t('升级版本体验新玩法'),
    content: i18n.t('请前往软件商店，更新到最新版本，体验全新玩法'),
  };
  return { ...texts, link: texts.link || getDefaultUpdateLink() };
}
