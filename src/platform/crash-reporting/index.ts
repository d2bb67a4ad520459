import type * as Sentry from '@sentry/react-native';

type SentryLibrary = typeof Sentry;

interface CrashReportingOptions {
  /** The URL for reports. If empty, the library is not loaded and nothing is sent. */
  dsn: string;
  /** Returns whether an error must not be reported. */
  shouldIgnore(error: unknown): boolean;
  /** Called for all data before it is sent. */
  removePrivateData<T>(value: T): T;
}

/**
 * The crash reporting library. Resolves to null before `start`, or if the library could not be
 * loaded or initialized. Never rejects.
 */
let loading: Promise<SentryLibrary | null> = Promise.resolve(null);
let navigation: ReturnType<SentryLibrary['reactNavigationIntegration']> | undefined;
let navigationContainer: unknown;

function initializeLibrary(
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
}

/**
 * Sends crash reports. `start` loads the library, which is large and would delay the first screen.
 * Errors that are reported before `start` are lost.
 */
export const crashReporting = {
  start(options: CrashReportingOptions): void {
    if (!options.dsn) return;
    loading = import('@sentry/react-native')
      .then((sentry) => {
        initializeLibrary(sentry, options);
        return sentry;
      })
      .catch(() => null);
  },

  capture(error: unknown, details: { tags: Record<string, string>; extra: object }): void {
    void loading.then((sentry) =>
      sentry?.captureException(error, { tags: details.tags, extra: { ...details.extra } }),
    );
  },

  async setUser(user: { id?: string; deviceId: string } | null): Promise<void> {
    const sentry = await loading;
    sentry?.setUser(user);
  },

  /** Adds the names of the visited screens to reports. Can be called before `start`. */
  watchNavigation(container: unknown): void {
    navigationContainer = container;
    navigation?.registerNavigationContainer(container);
  },
};
