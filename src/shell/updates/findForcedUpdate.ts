import { atom } from 'jotai';
import { compareVersion } from '@/core/app';
import { getAppLanguage } from '@/core/i18n';
import { getLatestVersion, type AppVersionInfo } from '@/core/remote-config';
import { settings } from '@/platform/settings';
import { FORCED_UPDATE_TEXTS } from './forcedUpdateTexts';

/**
 * The texts about a required update. Undefined if this app version is still supported. While an
 * update is required, `AppChangelogModal` stays hidden.
 */
export const forcedUpdateAtom = atom<AppVersionInfo | undefined>(undefined);

/**
 * Returns the texts and the download link for a required update. Returns undefined if this app
 * version is supported or the configuration cannot be fetched. Never rejects.
 */
export async function findForcedUpdate(): Promise<AppVersionInfo | undefined> {
  // Ignore errors: without the configuration, the user can continue to use the app.
  const latest = await getLatestVersion().catch(() => undefined);
  if (!latest?.version) return undefined;
  const isNewer = compareVersion(latest.version) === 1;
  if (!isNewer) return undefined;
  const texts: Partial<AppVersionInfo> & Omit<AppVersionInfo, 'link'> =
    latest.description ?? FORCED_UPDATE_TEXTS[getAppLanguage()];
  return { ...texts, link: texts.link || settings.downloadUrl };
}
