import type { HomeScreenWidget } from './types';

export type { HomeScreenWidget } from './types';

/** Does nothing, because browsers have no home-screen widgets. */
export const homeScreenWidget: HomeScreenWidget = {
  cacheDirectory: null,
  canReadAppFiles: true,
  setValue: async () => undefined,
  setMessage: async () => undefined,
  reload: async () => undefined,
};
