import { compareVersion } from '@/core/app';
import { getDefaultLanguageCode } from '@/core/i18n';
import { getLatestVersion, type VersionDescription } from '@/core/remote-config';
import { settings } from '@/platform/settings';
import { FORCED_UPDATE_TEXTS } from './forcedUpdateTexts';

/** What to tell users whose version is no longer supported. */
export async function findForcedUpdate(): Promise<VersionDescription | undefined> {
  // Nobody is locked out because the configuration cannot be read.
  const latest = await getLatestVersion().catch(() => undefined);
  if (!latest?.version || compareVersion(latest.version) !== 1) return undefined;
  const texts: Partial<VersionDescription> & Omit<VersionDescription, 'link'> =
    latest.description ?? FORCED_UPDATE_TEXTS[getDefaultLanguageCode()];
  return { ...texts, link: texts.link || settings.downloadUrl };
}
