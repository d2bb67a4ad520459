import { crashReporting } from '@/platform/crash-reporting';
import { settings } from '@/platform/settings';
import { getUUID } from '../app';
import { getUserId } from '../profile/storedIds';
import { logger } from './logger';
import { redactSecrets } from './redact';

/**
 * Complete messages of errors that are not reported, because no change to the app can prevent them.
 * They come from failed requests, including the requests of libraries with their own timeouts. The
 * API client's timeout is longer, so its message is not in this list.
 */
const IGNORED_ERROR_MESSAGES = new Set<unknown>([
  'status code 401',
  'Network Error',
  'timeout of 10000ms exceeded',
  'Failed to initialize connection',
]);

const getErrorMessage = (error: unknown): unknown =>
  (error as { message?: unknown } | null | undefined)?.message;

/** Starts crash reporting. Calling it again restarts crash reporting, which removes the user. */
export function initSentry(): void {
  crashReporting.start({
    dsn: settings.crashReportingDsn,
    shouldIgnore: (error) => IGNORED_ERROR_MESSAGES.has(getErrorMessage(error)),
    removePrivateData: redactSecrets,
  });
  // A restart removes the user from crash reporting, so set the user here. `useProfile` does this
  // only once after a sign-in.
  void setSentryUser(getUserId());
}

/**
 * Sets the user in crash reports. Never rejects. If this is called twice in a row, crash reports
 * contain the last user, because all calls wait for the same library.
 */
export async function setSentryUser(id?: string): Promise<void> {
  try {
    const deviceId = getUUID();
    // Remove the previous user first, so that no report combines the data of two users.
    await crashReporting.setUser(null);
    await crashReporting.setUser({ id, deviceId });
  } catch (error) {
    logger.warning('Failed to set Sentry user:', error);
  }
}

/**
 * Sets the navigation container, so that crash reporting can measure the time to open each screen.
 */
export const setSentryNavigation = (navigationContainer: unknown): void =>
  crashReporting.watchNavigation(navigationContainer);
