import type { SoundRoute } from './deviceTypes';

/** A page has no say in where its sound goes. */
export const createSoundRoute = (): SoundRoute => ({
  lead: async () => undefined,
  end: () => undefined,
});
