import { crashReporting } from '@/platform/crash-reporting';
import { settings } from '@/platform/settings';
import { getUUID } from '../app';
import { getUserId } from '../profile/storedIds';
import { logger } from './logger';
import { redactSecrets } from './redact';

/**
 * Errors with exactly these messages are not reported, because they come from failed requests.
 * Timeouts of the API client are still reported, because they are longer than 10 seconds.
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
    onStartFailure: (error) => logger.warning('Failed to start Sentry:', error),
  });
  // Set the user id from the storage now, because the app sets it again only after it has loaded
  // the profile. After a sign-out, no id is stored, so this removes the previous user.
  void setSentryUser(getUserId());
}

/**
 * Sets the user whose id appears in crash reports. Never rejects. If several calls overlap, the
 * last call wins.
 */
export async function setSentryUser(id?: string): Promise<void> {
  try {
    const deviceId = getUUID();
    // Remove the previous user first, so that no report combines the data of two users.
    // `crashReporting` runs the calls in order. Do not await them separately, or another call of
    // `setSentryUser` could run between them.
    await Promise.all([crashReporting.setUser(null), crashReporting.setUser({ id, deviceId })]);
  } catch (error) {
    logger.warning('Failed to set Sentry user:', error);
  }
}

/**
 * Registers the navigation container with Sentry, which then reports the visited screens and how
 * long each screen takes to open.
 */
export const setSentryNavigation = (navigationContainer: unknown): void =>
  crashReporting.watchNavigation(navigationContainer);
