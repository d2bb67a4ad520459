import type { WidgetHost } from './types';

export type { WidgetHost } from './types';

/** A browser has no home screen. */
export const widgetHost: WidgetHost = {
  cacheDirectory: null,
  readsAppFiles: true,
  setValue: async () => undefined,
  setMessage: async () => undefined,
  reload: async () => undefined,
};
