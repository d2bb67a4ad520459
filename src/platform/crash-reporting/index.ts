import type * as Sentry from '@sentry/react-native';

type SentryLibrary = typeof Sentry;

interface CrashReportingUser {
  id?: string;
  deviceId: string;
}

interface CrashReportingOptions {
  /** The URL for reports. If empty, the library is not loaded and nothing is sent. */
  dsn: string;
  /** Called if the library cannot be loaded or initialized. In this case, no reports are sent. */
  onStartFailure(error: unknown): void;
  /** Returns whether an error must not be reported. */
  shouldIgnore(error: unknown): boolean;
  /** Called for all data before it is sent. */
  removePrivateData<T>(value: T): T;
}

/**
 * The crash reporting library. Resolves to null before `start`, or if the library could not be
 * loaded or initialized. Never rejects.
 */
let library: Promise<SentryLibrary | null> = Promise.resolve(null);
let navigation: ReturnType<SentryLibrary['reactNavigationIntegration']> | undefined;

// The library loses these values when it starts, so they are kept here.
let navigationContainer: unknown;
let user: CrashReportingUser | null = null;

function initializeSentry(
  sentry: SentryLibrary,
  { dsn, shouldIgnore, removePrivateData }: CrashReportingOptions,
): void {
  navigation = sentry.reactNavigationIntegration({ enableTimeToInitialDisplay: true });
  sentry.init({
    dsn,
    enabled: true,
    debug: false,
    tracesSampleRate: 0.1,
    enableNativeFramesTracking: true,
    integrations: [navigation],
    beforeSend: (event, hint) =>
      shouldIgnore(hint.originalException) ? null : removePrivateData(event),
    beforeSendTransaction: removePrivateData,
    beforeBreadcrumb: (breadcrumb) => removePrivateData(breadcrumb),
  });
  if (navigationContainer) navigation.registerNavigationContainer(navigationContainer);
  sentry.setUser(user);
}

/**
 * Sends crash reports. Call `start` only after the first screen has appeared, because it loads a
 * large library. Errors that are captured before `start` are lost.
 */
export const crashReporting = {
  start(options: CrashReportingOptions): void {
    if (!options.dsn) return;
    library = import('@sentry/react-native')
      .then((sentry) => {
        initializeSentry(sentry, options);
        return sentry;
      })
      .catch((error: unknown) => {
        options.onStartFailure(error);
        return null;
      });
  },

  capture(error: unknown, details: { tags: Record<string, string>; extra: object }): void {
    void library.then((sentry) =>
      sentry?.captureException(error, { tags: details.tags, extra: { ...details.extra } }),
    );
  },

  async setUser(newUser: CrashReportingUser | null): Promise<void> {
    user = newUser;
    const sentry = await library;
    sentry?.setUser(newUser);
  },

  /** Adds the names of the visited screens to reports. */
  watchNavigation(container: unknown): void {
    navigationContainer = container;
    navigation?.registerNavigationContainer(container);
  },
};
