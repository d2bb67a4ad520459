import { isIos } from '../app';
import { getDefaultLanguageCode } from '../i18n';
import { isMainland } from './distribution';
import { getCrvConfig } from './getCrvConfig';
import { normalizeLanguageRecord } from './localizedFields';
import type { AppVersionInfo, Changelog } from './types';

/**
 * Returns the newest version and its changes. In mainland China, also says whether users must update
 * to this version. Rejects if the changelog cannot be fetched.
 */
export const getChangelog = (): Promise<Changelog | undefined> => {
  // In mainland China, the app is only available for Android.
  if (isMainland) return getCrvConfig('mainlandAndroidChangelog');
  return getCrvConfig(isIos ? 'iosChangelog' : 'androidChangelog');
};

interface MinAppVersion {
  /** The oldest version that users may still use. Empty if all versions are allowed. */
  version: string;
  description?: AppVersionInfo;
}

/** In mainland China, the changelog says whether everybody must update to the newest version. */
async function getMinAppVersionInChina(): Promise<MinAppVersion> {
  const changelog = await getChangelog();
  if (changelog?.forceUpdate !== true) return { version: '' };
  return { version: changelog.version, description: changelog.description };
}

async function getMinAppVersionOutsideChina(): Promise<MinAppVersion> {
  const config = await getCrvConfig('latestVersion');
  const { version = '', descriptions } = isIos
    ? { version: config?.ios, descriptions: config?.iosDescription }
    : { version: config?.android, descriptions: config?.androidDescription };
  const description = normalizeLanguageRecord(descriptions)?.[getDefaultLanguageCode()];
  return { version, description };
}

/**
 * Returns the oldest version that users may still use, and texts for users who must update. Use
 * `getChangelog` for the newest version. Rejects if the version cannot be fetched.
 */
export const getLatestVersion = (): Promise<MinAppVersion> =>
  isMainland ? getMinAppVersionInChina() : getMinAppVersionOutsideChina();

const getVersionUnderReview = (key: 'iosAuditVersion' | 'androidAuditVersion'): Promise<string> =>
  getCrvConfig(key).then(
    (value) => value?.version ?? '',
    () => '',
  );

/**
 * Returns the version that Apple is reviewing. Returns "" if there is none, or if it cannot be
 * fetched.
 */
export const getIosAuditVersion = () => getVersionUnderReview('iosAuditVersion');
/**
 * Returns the version that the Android app stores are reviewing. Returns "" if there is none, or if
 * it cannot be fetched.
 */
export const getAndroidAuditVersion = () => getVersionUnderReview('androidAuditVersion');
