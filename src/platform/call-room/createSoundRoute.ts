import type { SoundRoute } from './deviceTypes';

/** Browsers do not let a page choose between loudspeaker and earpiece. */
export const createSoundRoute = (): SoundRoute => ({
  setLoudspeaker: async () => undefined,
  release: () => undefined,
});
