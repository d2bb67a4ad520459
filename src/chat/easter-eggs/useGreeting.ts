import { useEffect, useEffectEvent, useState } from 'react';
import { getAiAudioAsync } from '@/ai/jobs/audioJobs';
import { logger } from '@/core/diagnostics';
import { setAudioMode, useAudioPlayer } from '@/platform/audio';
import type { EasterEggConfig } from './easterEggs';
import { getEasterEggAudioUrl, setEasterEggAudioUrl } from './greetingCache';

/** A greeting that does not end by itself. */
const LONGEST_MS = 30_000;
/** A browser may refuse to play, and tells nobody. */
const REFUSED_AFTER_MS = 1500;

/** The address of the greeting in the role's voice, which is made once for all chats. */
async function speak(
  { trackInfo, content }: EasterEggConfig,
  voiceId: string,
  signal: AbortSignal,
): Promise<string | undefined> {
  try {
    const known = getEasterEggAudioUrl(trackInfo, voiceId);
    if (known) return known;
    const { data } = await getAiAudioAsync(content, voiceId);
    if (!data || signal.aborted) return undefined;
    setEasterEggAudioUrl(trackInfo, voiceId, data);
    return data;
  } catch (error) {
    logger.error('Easter egg audio generation failed', error);
    return undefined;
  }
}

/** Has the role say the festival's greeting. Answers whether that is over. */
export function useGreeting(config: EasterEggConfig, voiceId?: string): boolean {
  const [url, setUrl] = useState<string>();
  const [isDone, setIsDone] = useState(!voiceId);
  const { isLoaded, isPlaying, hasEnded, hasFailed, play } = useAudioPlayer(url);

  const findSound = useEffectEvent((signal: AbortSignal) =>
    voiceId ? speak(config, voiceId, signal) : undefined,
  );
  useEffect(() => {
    const controller = new AbortController();
    const { signal } = controller;
    void findSound(signal)?.then((spoken) => {
      if (signal.aborted) return;
      setUrl(spoken);
      setIsDone(!spoken);
    });
    return () => controller.abort();
  }, []);

  const start = useEffectEvent(async () => {
    // Not every device can say what its sound is for.
    await setAudioMode('playback').catch(() => undefined);
    play();
  });
  useEffect(() => {
    if (!isLoaded) return;
    start().catch((error: unknown) => {
      logger.error('Easter egg audio playback failed', error);
      setIsDone(true);
    });
  }, [isLoaded]);

  const isSilent = isLoaded && !isPlaying;
  useEffect(() => {
    if (!isSilent) return undefined;
    const timer = setTimeout(setIsDone, REFUSED_AFTER_MS, true);
    return () => clearTimeout(timer);
  }, [isSilent]);

  const isOver = isDone || hasEnded || hasFailed;
  const isWaiting = url !== undefined && !isOver;
  useEffect(() => {
    if (!isWaiting) return undefined;
    const timer = setTimeout(() => {
      logger.warning('Easter egg audio playback timed out');
      setIsDone(true);
    }, LONGEST_MS);
    return () => clearTimeout(timer);
  }, [isWaiting]);

  return isOver;
}
