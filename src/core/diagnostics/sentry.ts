import { crashReporting } from '@/platform/crash-reporting';
import { settings } from '@/platform/settings';
import { getUUID } from '../app';
import { getUserId } from '../profile/storedIds';
import { logger } from './logger';
import { redactSecrets } from './redact';

/**
 * Errors with exactly these messages are not reported, because they come from failed requests, not
 * from faults of the app. The API client has a longer timeout than 10 seconds, so its timeouts are
 * reported.
 */
const IGNORED_ERROR_MESSAGES = new Set<unknown>([
  'status code 401',
  'Network Error',
  'timeout of 10000ms exceeded',
  'Failed to initialize connection',
]);

const getErrorMessage = (error: unknown): unknown =>
  (error as { message?: unknown } | null | undefined)?.message;

/** Starts crash reporting, or restarts it if it is already running. */
export function initSentry(): void {
  crashReporting.start({
    dsn: settings.crashReportingDsn,
    shouldIgnore: (error) => IGNORED_ERROR_MESSAGES.has(getErrorMessage(error)),
    removePrivateData: redactSecrets,
  });
  // Set the user here, because starting the crash reporting again removes the user, and
  // `useProfile` does not set the same user again.
  void setSentryUser(getUserId());
}

/**
 * Sets the user whose id appears in crash reports. Never rejects. If this function is called
 * several times, the last user counts.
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
 * Passes the navigation container to the crash reporting, which measures how long each screen takes
 * to open.
 */
export const setSentryNavigation = (navigationContainer: unknown): void =>
  crashReporting.watchNavigation(navigationContainer);
