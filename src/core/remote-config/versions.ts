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

interface RequiredVersion {
  /** Undefined or empty if no update is required. */
  version?: string;
  description?: VersionDescription;
}

/**
 * Returns the oldest version that users may still use, and texts about it. Users of older versions
 * must update. Despite its name, this is not always the newest version. Rejects if the version
 * cannot be fetched.
 */
export async function getLatestVersion(): Promise<RequiredVersion> {
  if (isMainland) {
    const changelog = await getChangelog();
    if (changelog?.forceUpdate !== true) return { version: '' };
    return { version: changelog.version, description: changelog.description };
  }
  const latest = await getCrvConfig('latestVersion');
  const descriptions = isIos ? latest?.iosDescription : latest?.androidDescription;
  return {
    version: isIos ? latest?.ios : latest?.android,
    description: normalizeLanguageRecord(descriptions)?.[getDefaultLanguageCode()],
  };
}

const getAuditVersion = (key: 'iosAuditVersion' | 'androidAuditVersion'): Promise<string> =>
  getCrvConfig(key).then(
    (value) => value?.version ?? '',
    () => '',
  );

/**
 * Returns the version that Apple is reviewing. Returns "" if there is none, or if it cannot be
 * fetched.
 */
export const getIosAuditVersion = () => getAuditVersion('iosAuditVersion');
/**
 * Returns the version that the Android app stores are reviewing. Returns "" if there is none, or if
 * it cannot be fetched.
 */
export const getAndroidAuditVersion = () => getAuditVersion('androidAuditVersion');
