import { isIos } from '../app';
import { getDefaultLanguageCode } from '../i18n';
import { isMainland } from './distribution';
import { getCrvConfig } from './getCrvConfig';
import { normalizeLanguageRecord } from './localizedFields';
import type { Changelog, VersionDescription } from './types';

/** What is new in the newest version. Rejects when it cannot be read. */
export const getChangelog = (): Promise<Changelog | undefined> => {
  if (isMainland) return getCrvConfig('mainlandAndroidChangelog');
  return getCrvConfig(isIos ? 'iosChangelog' : 'androidChangelog');
};

interface NewestVersion {
  /** Empty when nobody has to update. */
  version?: string;
  description?: VersionDescription;
}

/** The version that users must have. Rejects when it cannot be read. */
export async function getLatestVersion(): Promise<NewestVersion> {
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

/** The versions that the stores are reviewing; empty when there is none. */
export const getIosAuditVersion = () => getAuditVersion('iosAuditVersion');
export const getAndroidAuditVersion = () => getAuditVersion('androidAuditVersion');
