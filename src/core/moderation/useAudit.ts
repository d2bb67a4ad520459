import { useQuery } from '@tanstack/react-query';
import { compareVersion, isIos } from '../app';
import { queryKeys } from '../query';
import { getAndroidAuditVersion, getIosAuditVersion } from '../remote-config';

/**
 * Whether the running version is one that the platform's store is reviewing. It counts as one
 * until the answer is there, and when there is none.
 */
export function useAudit(): { isAuditIos: boolean; isAuditAndroid: boolean } {
  const { data: auditVersion } = useQuery({
    queryKey: [isIos ? queryKeys.iosAuditVersion : queryKeys.androidAuditVersion],
    queryFn: isIos ? getIosAuditVersion : getAndroidAuditVersion,
  });
  const isUnderReview = !auditVersion || compareVersion(auditVersion) <= 0;
  return { isAuditIos: isIos && isUnderReview, isAuditAndroid: !isIos && isUnderReview };
}
