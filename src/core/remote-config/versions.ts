import { isIos } from '../app';
import { getDefaultLanguageCode } from '../i18n';
import { isMainland } from './distribution';
import { getCrvConfig } from './getCrvConfig';
import { normalizeLanguageRecord } from './localizedFields';
import type { Changelog, VersionDescription } from './types';

/** Returns the changes in the newest version. Rejects if they cannot be fetched. */
export const getChangelog = (): Promise<Changelog | undefined> => {
  if (isMainland) return getCrvConfig('mainlandAndroidChangelog');
  return getCrvConfig(isIos ? 'iosChangelog' : 'androidChangelog');
};

interface MinVersion {
  version?: string;
  description?: VersionDescription;
}

/**
 * Returns the newest version if users in mainland China must update to it, otherwise an empty
 * version.
 */
async function getMinVersionForMainlandChina(): Promise<MinVersion> {
  const changelog = await getChangelog();
  if (changelog?.forceUpdate !== true) return { version: '' };
  return { version: changelog.version, description: changelog.description };
}

async function getMinVersionForAppStores(): Promise<MinVersion> {
  const config = await getCrvConfig('latestVersion');
  const { version, descriptions } = isIos
    ? { version: config?.ios, descriptions: config?.iosDescription }
    : { version: config?.android, descriptions: config?.androidDescription };
  const description = normalizeLanguageRecord(descriptions)?.[getDefaultLanguageCode()];
  return { version, description };
}

/**
 * Returns the oldest version that users may still use, and texts about it. Users of older versions
 * must update. If `version` is undefined or empty, nobody must update. Rejects if the version cannot
 * be fetched.
 */
export const getLatestVersion = (): Promise<MinVersion> =>
  isMainland ? getMinVersionForMainlandChina() : getMinVersionForAppStores();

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
