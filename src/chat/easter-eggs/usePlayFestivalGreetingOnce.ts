import { useEffect, useEffectEvent, useState } from 'react';
import type { EasterEggConfig } from './easterEggs';
import { getGreetingAudioUrl } from './getGreetingAudioUrl';
import { usePlaySoundOnce } from './usePlaySoundOnce';

type GreetingAudio =
  | { kind: 'fetchingUrl' }
  /** The role has no voice, or its greeting could not be generated. */
  | { kind: 'none' }
  /** The URL of the greeting is known, but the sound may not be loaded yet. */
  | { kind: 'available'; url: string };

/**
 * Returns true when the greeting has ended or cannot be played. Ignores later changes of the
 * parameters, because generating another greeting would cost money.
 */
export function usePlayFestivalGreetingOnce(config: EasterEggConfig, voiceId?: string): boolean {
  const [audio, setAudio] = useState<GreetingAudio>({ kind: 'fetchingUrl' });
  const fetchUrl = useEffectEvent(async () =>
    voiceId ? getGreetingAudioUrl(config, voiceId) : undefined,
  );
  useEffect(() => {
    void fetchUrl().then((url) => setAudio(url ? { kind: 'available', url } : { kind: 'none' }));
  }, []);

  const isPlaybackOver = usePlaySoundOnce(audio.kind === 'available' ? audio.url : undefined);
  return audio.kind === 'none' || isPlaybackOver;
}
