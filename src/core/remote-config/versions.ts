import { isIos } from '../app';
import { getDefaultLanguageCode } from '../i18n';
import { isMainland } from './distribution';
import { getCrvConfig } from './getCrvConfig';
import { normalizeLanguageRecord } from './localizedFields';
import type { Changelog, VersionDescription } from './types';

/**
 * Returns the newest version and its changes. In mainland China, also says whether users must update
 * to this version. Rejects if the changelog cannot be fetched.
 */
export const getChangelog = (): Promise<Changelog | undefined> => {
  if (isMainland) return getCrvConfig('mainlandAndroidChangelog');
  return getCrvConfig(isIos ? 'iosChangelog' : 'androidChangelog');
};

interface MinAppVersion {
  /** The oldest version that users may still use. Undefined or empty if nobody must update. */
  version?: string;
  description?: VersionDescription;
}

/** In mainland China, the changelog says whether everybody must update to the newest version. */
async function getMinAppVersionInChina(): Promise<MinAppVersion> {
  const changelog = await getChangelog();
  if (changelog?.forceUpdate !== true) return { version: '' };
  return { version: changelog.version, description: changelog.description };
}

/**
 * Fetches the oldest version that users outside of mainland China may still use. In mainland China,
 * the app uses `getMinAppVersionInChina` instead.
 */
async function getMinAppVersionOutsideChina(): Promise<MinAppVersion> {
  const config = await getCrvConfig('latestVersion');
  const { version, descriptions } = isIos
    ? { version: config?.ios, descriptions: config?.iosDescription }
    : { version: config?.android, descriptions: config?.androidDescription };
  const description = normalizeLanguageRecord(descriptions)?.[getDefaultLanguageCode()];
  return { version, description };
}

/**
 * Returns the oldest version that users may still use, and texts about it. Despite the function's
 * name, a newer version may exist. Rejects if the version cannot be fetched.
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
