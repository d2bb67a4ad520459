import { useQuery } from '@tanstack/react-query';
import { compareVersion, isIos } from '../app';
import { queryKeys } from '../query';
import { getAndroidAuditVersion, getIosAuditVersion } from '../remote-config';

/**
 * Returns whether the app store is currently reviewing the running version. Returns true until this
 * is known.
 */
export function useAudit(): { isAuditIos: boolean; isAuditAndroid: boolean } {
  const { data: auditVersion } = useQuery({
    queryKey: [isIos ? queryKeys.iosAuditVersion : queryKeys.androidAuditVersion],
    queryFn: isIos ? getIosAuditVersion : getAndroidAuditVersion,
  });
  const isUnderReview = !auditVersion || compareVersion(auditVersion) <= 0;
  return { isAuditIos: isIos && isUnderReview, isAuditAndroid: !isIos && isUnderReview };
}
