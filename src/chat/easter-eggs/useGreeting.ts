import { useEffect, useEffectEvent, useState } from 'react';
import { getAiAudioAsync } from '@/ai/jobs/audioJobs';
import { logger } from '@/core/diagnostics';
import { setAudioMode, useAudioPlayer } from '@/platform/audio';
import type { EasterEggConfig } from './easterEggs';
import { getEasterEggAudioUrl, setEasterEggAudioUrl } from './greetingCache';

/**
 * The max duration of the playback, in milliseconds. Needed because some players do not report the
 * end.
 */
const PLAYBACK_TIMEOUT_MS = 30_000;
/**
 * The max delay until the playback starts, in milliseconds. Needed because browsers may block
 * playback without an error.
 */
const PLAYBACK_START_TIMEOUT_MS = 1500;

/**
 * Returns the URL of the greeting in the role's voice. Generates the audio if the URL is not
 * cached. Resolves to undefined if the audio cannot be generated.
 */
async function getGreetingUrl(
  { trackInfo, content }: EasterEggConfig,
  voiceId: string,
  signal: AbortSignal,
): Promise<string | undefined> {
  try {
    const cachedUrl = getEasterEggAudioUrl(trackInfo, voiceId);
    if (cachedUrl) return cachedUrl;
    const { data: url } = await getAiAudioAsync(content, voiceId);
    if (!url || signal.aborted) return undefined;
    setEasterEggAudioUrl(trackInfo, voiceId, url);
    return url;
  } catch (error) {
    logger.error('Easter egg audio generation failed', error);
    return undefined;
  }
}

/**
 * Plays the greeting of a festival in the role's voice. Returns whether the greeting has ended.
 * Also returns true if the role has no voice or the playback fails.
 */
export function useGreeting(config: EasterEggConfig, voiceId?: string): boolean {
  const [url, setUrl] = useState<string>();
  const [isDone, setIsDone] = useState(!voiceId);
  const { isLoaded, isPlaying, hasEnded, hasFailed, play } = useAudioPlayer(url);

  const findUrl = useEffectEvent(async (signal: AbortSignal) =>
    voiceId ? getGreetingUrl(config, voiceId, signal) : undefined,
  );
  useEffect(() => {
    const controller = new AbortController();
    const { signal } = controller;
    const loadGreeting = async () => {
      const greetingUrl = await findUrl(signal);
      if (signal.aborted) return;
      setUrl(greetingUrl);
      setIsDone(!greetingUrl);
    };
    void loadGreeting();
    return () => controller.abort();
  }, []);

  const startPlayback = useEffectEvent(async () => {
    // Ignore errors: some devices do not support audio modes, but can still play the greeting.
    await setAudioMode('playback').catch(() => undefined);
    play();
  });
  useEffect(() => {
    if (!isLoaded) return;
    startPlayback().catch((error: unknown) => {
      logger.error('Easter egg audio playback failed', error);
      setIsDone(true);
    });
  }, [isLoaded]);

  const isLoadedButSilent = isLoaded && !isPlaying;
  useEffect(() => {
    if (!isLoadedButSilent) return undefined;
    const timer = setTimeout(() => setIsDone(true), PLAYBACK_START_TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, [isLoadedButSilent]);

  const isOver = isDone || hasEnded || hasFailed;
  const isInProgress = url !== undefined && !isOver;
  useEffect(() => {
    if (!isInProgress) return undefined;
    const timer = setTimeout(() => {
      logger.warning('Easter egg audio playback timed out');
      setIsDone(true);
    }, PLAYBACK_TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, [isInProgress]);

  return isOver;
}
