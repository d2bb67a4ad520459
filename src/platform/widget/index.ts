import type { WidgetClient } from './types';

export type { WidgetClient } from './types';

/** Does nothing, because browsers have no home-screen widgets. */
export const widgetClient: WidgetClient = {
  cacheDirectory: null,
  canReadAppFiles: true,
  setValue: async () => undefined,
  setMessage: async () => undefined,
  reload: async () => undefined,
};
