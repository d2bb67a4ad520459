import { isIos } from '../app';
import { getAppLanguage } from '../i18n';
import { isMainland } from './distribution';
import { getCrvConfig } from './getCrvConfig';
import { normalizeLanguageRecord } from './localizedFields';
import type { AppVersionInfo, Changelog } from './types';

/**
 * Resolves to the newest version and its changes. Rejects if they cannot be fetched. `forceUpdate`
 * forces users to update only in mainland China.
 */
export const getChangelog = (): Promise<Changelog | undefined> => {
  // In mainland China, the app is only available for Android.
  if (isMainland) return getCrvConfig('mainlandAndroidChangelog');
  return getCrvConfig(isIos ? 'iosChangelog' : 'androidChangelog');
};

interface MinAppVersion {
  /** The oldest version that users may still use. Empty if all versions are allowed. */
  version: string;
  /** The message for users who must update. If undefined, show a built-in message instead. */
  description?: AppVersionInfo;
}

/** In mainland China, the changelog says whether everybody must update to the newest version. */
async function getMinAppVersionInChina(): Promise<MinAppVersion> {
  const changelog = await getChangelog();
  if (changelog?.forceUpdate !== true) return { version: '' };
  return { version: changelog.version, description: changelog.description };
}

async function getMinAppVersionOutsideChina(): Promise<MinAppVersion> {
  // Despite its name, this is the oldest version that users may still use.
  const config = await getCrvConfig('latestVersion');
  const version = isIos ? config?.ios : config?.android;
  const descriptions = isIos ? config?.iosDescription : config?.androidDescription;
  return {
    version: version ?? '',
    description: normalizeLanguageRecord(descriptions)?.[getAppLanguage()],
  };
}

/** Returns the oldest version that users may still use. Rejects if it cannot be fetched. */
export const getMinAppVersion = (): Promise<MinAppVersion> =>
  isMainland ? getMinAppVersionInChina() : getMinAppVersionOutsideChina();

/**
 * Returns the version that an app store is reviewing ("auditing"). Returns "" if there is none, or
 * if it cannot be fetched.
 */
async function getVersionUnderReview(key: 'iosAuditVersion' | 'androidAuditVersion') {
  const config = await getCrvConfig(key).catch(() => undefined);
  return config?.version ?? '';
}

export const getIosAuditVersion = (): Promise<string> => getVersionUnderReview('iosAuditVersion');
export const getAndroidAuditVersion = (): Promise<string> =>
  getVersionUnderReview('androidAuditVersion');
