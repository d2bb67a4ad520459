import { compareVersion } from '@/core/app';
import { i18n } from '@/core/i18n';
import { getChangelog, type VersionDescription } from '@/core/remote-config';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { settings } from '@/platform/settings';

const DAY_MS = 86_400_000;

const getDefaultLink = () =>
  `${settings.siteUrl.replace(/\/$/, '')}/?utm_source=app&utm_campaign=version_update`;

/** Whether a day has passed since the user was last told; from now on they count as told. */
function takeTurn(): boolean {
  const now = Date.now();
  const toldAt = Number(SyncStorage.getItem(STORAGE_KEYS.APP_CHANGELOG)) || 0;
  if (now - toldAt < DAY_MS) return false;
  SyncStorage.note(STORAGE_KEYS.APP_CHANGELOG, String(now));
  return true;
}

/** What to tell of a newer version, which users may do without. At most once a day. */
export async function findChangelog(): Promise<VersionDescription | undefined> {
  // Without an answer there is nothing to tell.
  const changelog = await getChangelog().catch(() => undefined);
  if (!changelog?.version || changelog.forceUpdate) return undefined;
  if (compareVersion(changelog.version) !== 1 || !takeTurn()) return undefined;
  const texts = changelog.description ?? {
    title: i18n.t('升级版本体验新玩法'),
    content: i18n.t('请前往软件商店，更新到最新版本，体验全新玩法'),
  };
  return { ...texts, link: texts.link || getDefaultLink() };
}
