import type { AudioOutputSelector } from './deviceTypes';

/** Does nothing, because browsers do not let a page choose between loudspeaker and earpiece. */
export const createAudioOutputSelector = (): AudioOutputSelector => ({
  setLoudspeaker: async () => undefined,
  release: () => undefined,
});
