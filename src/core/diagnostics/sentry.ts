import { crashReporting } from '@/platform/crash-reporting';
import { settings } from '@/platform/settings';
import { getUUID } from '../app';
import { getUserId } from '../profile/storedIds';
import { logger } from './logger';
import { redactSecrets } from './redact';

/**
 * Errors with exactly these messages are not reported, because they come from failed requests, not
 * from faults of the app. Timeouts of the API client are still reported, because they are longer
 * than 10 seconds.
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
  // Set the user here, because a restart removes the user from crash reporting. `useProfile` sets
  // the user only once after each sign-in, which may have been before the restart.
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
