import { useQuery } from '@tanstack/react-query';
import { compareVersion, isIos } from '../app';
import { queryKeys } from '../query';
import { getAndroidAuditVersion, getIosAuditVersion } from '../remote-config';

/**
 * Returns whether an app store is reviewing the running version. During a review, some uploads need
 * the user's consent. If the version in review is unknown, the flag of the current platform is
 * true.
 */
export function useAudit(): { isAuditIos: boolean; isAuditAndroid: boolean } {
  const { data: auditVersion } = useQuery({
    queryKey: [isIos ? queryKeys.iosAuditVersion : queryKeys.androidAuditVersion],
    queryFn: isIos ? getIosAuditVersion : getAndroidAuditVersion,
  });
  const isUnderReview = !auditVersion || compareVersion(auditVersion) <= 0;
  return { isAuditIos: isIos && isUnderReview, isAuditAndroid: !isIos && isUnderReview };
}
