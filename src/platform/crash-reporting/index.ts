import type * as Sentry from '@sentry/react-native';

type Library = typeof Sentry;

interface Options {
  /** Where reports go; without it nothing is loaded and nothing sent. */
  dsn: string;
  /** Whether an event is dropped for the exception that caused it. */
  isNoise(error: unknown): boolean;
  /** Takes out what must not leave the device. */
  clean<T>(value: T): T;
}

let library: Promise<Library | null> = Promise.resolve(null);
let navigation: ReturnType<Library['reactNavigationIntegration']> | undefined;
let navigationContainer: unknown;

function init(sentry: Library, { dsn, isNoise, clean }: Options): void {
  navigation = sentry.reactNavigationIntegration({ enableTimeToInitialDisplay: true });
  sentry.init({
    dsn,
    enabled: true,
    debug: false,
    tracesSampleRate: 0.1,
    enableNativeFramesTracking: true,
    integrations: [navigation],
    beforeSend: (event, hint) => (isNoise(hint.originalException) ? null : clean(event)),
    beforeSendTransaction: clean,
    beforeBreadcrumb: (breadcrumb) => clean(breadcrumb),
  });
  if (navigationContainer) navigation.registerNavigationContainer(navigationContainer);
}

/**
 * The client of the crash-reporting service. Its library is large and loads with `start`, so
 * that it does not hold up the first screen; what is reported earlier is dropped.
 */
export const crashReporting = {
  start(options: Options): void {
    if (!options.dsn) return;
    library = import('@sentry/react-native').then(
      (sentry) => {
        init(sentry, options);
        return sentry;
      },
      () => null,
    );
  },

  capture(error: unknown, details: { tags: Record<string, string>; extra: object }): void {
    void library.then((sentry) =>
      sentry?.captureException(error, { tags: details.tags, extra: { ...details.extra } }),
    );
  },

  async setUser(user: { id?: string; deviceId: string } | null): Promise<void> {
    (await library)?.setUser(user);
  },

  watchNavigation(container: unknown): void {
    navigationContainer = container;
    navigation?.registerNavigationContainer(container);
  },
};
