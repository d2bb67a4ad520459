import { crashReporting } from '@/platform/crash-reporting';
import { settings } from '@/platform/settings';
import { getUUID } from '../app';
import { getUserId } from '../profile/storedIds';
import { logger } from './logger';
import { withoutSecrets } from './redact';

/** Failures of the network and of expired sessions, which no change to the app can mend. */
const NOISE = new Set<unknown>([
  'status code 401',
  'Network Error',
  'timeout of 10000ms exceeded',
  'Failed to initialize connection',
]);

/** Starts crash reporting. Each call starts it again, and has it forget whom it knew. */
export function initSentry(): void {
  crashReporting.start({
    dsn: settings.crashReportingDsn,
    isNoise: (error) => NOISE.has((error as { message?: unknown } | null | undefined)?.message),
    clean: withoutSecrets,
  });
  // The profile may have come already, and names its user only once.
  void setSentryUser(getUserId());
}

/** Tells crash reporting who the user is. */
export async function setSentryUser(id?: string): Promise<void> {
  try {
    const deviceId = getUUID();
    await crashReporting.setUser(null);
    await crashReporting.setUser({ id, deviceId });
  } catch (error) {
    logger.warning('Failed to set Sentry user:', error);
  }
}

/** Gives crash reporting the navigation container whose screen changes it measures. */
export const setSentryNavigation = (container: unknown): void =>
  crashReporting.watchNavigation(container);
