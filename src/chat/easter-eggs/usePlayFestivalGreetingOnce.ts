import { useEffect, useEffectEvent, useState } from 'react';
import { getAiAudioAsync } from '@/ai/jobs/audioJobs';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import type { EasterEggConfig } from './easterEggs';
import { getEasterEggAudioUrl, setEasterEggAudioUrl } from './greetingCache';
import { usePlaySoundOnce } from './usePlaySoundOnce';

/**
 * Returns the URL of the greeting in the role's voice. Generates the audio if the URL is not
 * cached. Resolves to undefined if the audio cannot be generated. Never rejects.
 */
async function getGreetingAudioUrl(
  { trackInfo, content }: EasterEggConfig,
  voiceId: string,
): Promise<string | undefined> {
  const session = getSessionSignal();
  try {
    const cachedUrl = getEasterEggAudioUrl(trackInfo, voiceId);
    if (cachedUrl) return cachedUrl;
    const { data: url } = await getAiAudioAsync(content, voiceId);
    if (!url || session.aborted) return undefined;
    // Cache the URL even if the user has left the chat, because generating the audio costs money.
    setEasterEggAudioUrl(trackInfo, voiceId, url);
    return url;
  } catch (error) {
    logger.error('Easter egg audio generation failed', error);
    return undefined;
  }
}

type GreetingAudio =
  | { kind: 'fetchingUrl' }
  /** The role has no voice, or its greeting could not be generated. */
  | { kind: 'none' }
  /** The URL of the greeting is known, but the sound may not be loaded yet. */
  | { kind: 'available'; url: string };

/**
 * Plays a festival's greeting in the role's voice. Returns true when the greeting has ended, or if
 * it cannot be played. Ignores later changes of the parameters, because generating another greeting
 * would cost money.
 */
export function usePlayFestivalGreetingOnce(config: EasterEggConfig, voiceId?: string): boolean {
  const [audio, setAudio] = useState<GreetingAudio>({ kind: voiceId ? 'fetchingUrl' : 'none' });
  const fetchUrl = useEffectEvent(async () =>
    voiceId ? getGreetingAudioUrl(config, voiceId) : undefined,
  );
  useEffect(() => {
    const fetchGreeting = async () => {
      const url = await fetchUrl();
      setAudio(url ? { kind: 'available', url } : { kind: 'none' });
    };
    void fetchGreeting();
  }, []);

  const isPlaybackOver = usePlaySoundOnce(audio.kind === 'available' ? audio.url : undefined);
  return audio.kind === 'none' || isPlaybackOver;
}
