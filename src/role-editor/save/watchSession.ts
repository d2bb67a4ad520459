import { checkIsLoggedIn } from '@/core/api';
import { getSessionSignal } from '@/core/events';

/** Notes the present session, and tells from then on whether it has ended. */
export function watchSession(): () => boolean {
  const signal = getSessionSignal();
  return () => signal.aborted || !checkIsLoggedIn();
}
