import { checkIsLoggedIn } from '@/core/attribution';
import { getSessionGeneration } from '@/core/events';

/** Notes the present session, and tells from then on whether it has ended. */
export function watchSession(): () => boolean {
  const session = getSessionGeneration();
  return () => session !== getSessionGeneration() || !checkIsLoggedIn();
}
