import { checkIsLoggedIn } from '@/core/api';
import { startSessionWork } from '@/core/events';

/** Notes the present session, and tells from then on whether it has ended. */
export function watchSession(): () => boolean {
  const { isOutlived } = startSessionWork();
  return () => isOutlived() || !checkIsLoggedIn();
}
