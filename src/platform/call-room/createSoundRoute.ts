import type { SoundRoute } from './deviceTypes';

/** Does nothing, because browsers do not let a page choose between loudspeaker and earpiece. */
export const createSoundRoute = (): SoundRoute => ({
  setLoudspeaker: async () => undefined,
  release: () => undefined,
});
