import type { WidgetHost } from './types';

export type { WidgetHost } from './types';

/** Browsers have no home-screen widgets. */
export const widgetHost: WidgetHost = {
  cacheDirectory: null,
  readsAppFiles: true,
  setValue: async () => undefined,
  setMessage: async () => undefined,
  reload: async () => undefined,
};
