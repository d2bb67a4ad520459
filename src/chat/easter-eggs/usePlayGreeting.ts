import { useEffect, useEffectEvent, useState } from 'react';
import { getAiAudioAsync } from '@/ai/jobs/audioJobs';
import { logger } from '@/core/diagnostics';
import { setAudioMode, useAudioPlayer } from '@/platform/audio';
import type { EasterEggConfig } from './easterEggs';
import { getEasterEggAudioUrl, setEasterEggAudioUrl } from './greetingCache';

/**
 * The max time for loading and playing the audio file, in milliseconds. Needed because some players
 * do not report the end of playback.
 */
const PLAYBACK_TIMEOUT_MS = 30_000;
/**
 * The max time between the end of loading and the start of playback, in milliseconds. Needed
 * because browsers may block playback without an error.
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

type GreetingAudio =
  | { kind: 'fetchingUrl' }
  /** The role has no voice, or its greeting could not be generated. */
  | { kind: 'none' }
  /** The state of the player shows whether the file is still loading, playing or has ended. */
  | { kind: 'available'; url: string };

/** Calls `onTimeout` when `isWaiting` has been true for the given time without interruption. */
function useTimeout(isWaiting: boolean, timeoutMs: number, onTimeout: () => void): void {
  const handleTimeout = useEffectEvent(onTimeout);
  useEffect(() => {
    if (!isWaiting) return undefined;
    const timer = setTimeout(() => handleTimeout(), timeoutMs);
    return () => clearTimeout(timer);
  }, [isWaiting, timeoutMs]);
}

/**
 * Plays the greeting of a festival in the role's voice, once after mounting. Returns whether the
 * greeting has ended or cannot be played. Ignores later changes of the parameters, because
 * generating another greeting would cost the user money.
 */
export function usePlayGreeting(config: EasterEggConfig, voiceId?: string): boolean {
  const [audio, setAudio] = useState<GreetingAudio>({ kind: voiceId ? 'fetchingUrl' : 'none' });
  const player = useAudioPlayer(audio.kind === 'available' ? audio.url : undefined);
  const { isLoaded, isPlaying } = player;
  /**
   * Whether loading or playing the greeting takes too long. The greeting then counts as over, but
   * can still be heard until the animation has ended.
   */
  const [hasTimedOut, setHasTimedOut] = useState(false);
  const isOver = audio.kind === 'none' || hasTimedOut || player.hasEnded || player.hasFailed;

  const fetchUrl = useEffectEvent(async (signal: AbortSignal) =>
    voiceId ? getGreetingUrl(config, voiceId, signal) : undefined,
  );
  useEffect(() => {
    const controller = new AbortController();
    const { signal } = controller;
    const fetchGreeting = async () => {
      const url = await fetchUrl(signal);
      if (!signal.aborted) setAudio(url ? { kind: 'available', url } : { kind: 'none' });
    };
    void fetchGreeting();
    return () => controller.abort();
  }, []);

  const startPlayback = useEffectEvent(async () => {
    // Ignore errors: some devices do not support audio modes, but can still play the greeting.
    await setAudioMode('playback').catch(() => undefined);
    player.play();
  });
  useEffect(() => {
    if (!isLoaded) return;
    startPlayback().catch((error: unknown) => {
      logger.error('Easter egg audio playback failed', error);
      setAudio({ kind: 'none' });
    });
  }, [isLoaded]);

  const isSilent = isLoaded && !isPlaying && !isOver;
  useTimeout(isSilent, PLAYBACK_START_TIMEOUT_MS, () => setHasTimedOut(true));

  const isInProgress = audio.kind === 'available' && !isOver;
  useTimeout(isInProgress, PLAYBACK_TIMEOUT_MS, () => {
    logger.warning('Easter egg audio playback timed out');
    setHasTimedOut(true);
  });
  return isOver;
}
