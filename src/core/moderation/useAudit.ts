import { useQuery } from '@tanstack/react-query';
import { compareVersion, isIos } from '../app';
import { queryKeys } from '../query';
import { getAndroidAuditVersion, getIosAuditVersion } from '../remote-config';

/**
 * Returns whether Apple (`isAuditIos`) or an Android app store (`isAuditAndroid`) is reviewing the
 * running version. The app must then ask for consent before some uploads. If no version in review
 * is known, the flag of the current platform is true, to be safe.
 */
export function useAudit(): { isAuditIos: boolean; isAuditAndroid: boolean } {
  const { data: auditVersion } = useQuery({
    queryKey: [isIos ? queryKeys.iosAuditVersion : queryKeys.androidAuditVersion],
    queryFn: isIos ? getIosAuditVersion : getAndroidAuditVersion,
  });
  const isUnderReview = !auditVersion || compareVersion(auditVersion) <= 0;
  return { isAuditIos: isIos && isUnderReview, isAuditAndroid: !isIos && isUnderReview };
}
