import { useEffect, useEffectEvent, useState } from 'react';
import { getAiAudioAsync } from '@/ai/jobs/audioJobs';
import { logger } from '@/core/diagnostics';
import { setAudioMode, useAudioPlayer, type PlayerState } from '@/platform/audio';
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
async function getGreetingAudioUrl(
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
  /** The URL of the greeting is known, but the sound may not be loaded yet. */
  | { kind: 'available'; url: string };

/**
 * Fetches or generates the greeting once, after mounting. Ignores later changes of the parameters,
 * because generating another greeting would cost the user money.
 */
function useGreetingAudio(config: EasterEggConfig, voiceId?: string): GreetingAudio {
  const [audio, setAudio] = useState<GreetingAudio>({ kind: voiceId ? 'fetchingUrl' : 'none' });
  const fetchUrl = useEffectEvent(async (signal: AbortSignal) =>
    voiceId ? getGreetingAudioUrl(config, voiceId, signal) : undefined,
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
  return audio;
}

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
 * In the phase "silent", the sound is loaded but has not started yet. The browser may have blocked
 * the sound.
 */
type PlaybackPhase = 'waitingForUrl' | 'loading' | 'silent' | 'playing' | 'over';

/**
 * Returns the phase of the playback. If the app has given up waiting for the sound to start or to
 * end, the phase is "over", even if the sound can still be heard.
 */
function getPlaybackPhase(
  url: string | undefined,
  { isLoaded, isPlaying, hasEnded, hasFailed }: PlayerState,
  hasGivenUp: boolean,
): PlaybackPhase {
  if (hasGivenUp || hasEnded || hasFailed) return 'over';
  if (url === undefined) return 'waitingForUrl';
  if (!isLoaded) return 'loading';
  return isPlaying ? 'playing' : 'silent';
}

/**
 * Plays a sound once, as soon as its URL is known. Returns whether the sound has ended or cannot be
 * played.
 */
function usePlaySoundOnce(url: string | undefined): boolean {
  const player = useAudioPlayer(url);
  const { isLoaded } = player;
  const [hasGivenUp, setHasGivenUp] = useState(false);
  const phase = getPlaybackPhase(url, player, hasGivenUp);

  const startPlayback = useEffectEvent(async () => {
    // Ignore errors: a device that does not support audio modes can still play the greeting. The
    // mode need not be reset afterwards, because "playback" is the default.
    await setAudioMode('playback').catch(() => undefined);
    player.play();
  });
  useEffect(() => {
    if (!isLoaded) return;
    startPlayback().catch((error: unknown) => {
      logger.error('Easter egg audio playback failed', error);
      setHasGivenUp(true);
    });
  }, [isLoaded]);

  useTimeout(phase === 'silent', PLAYBACK_START_TIMEOUT_MS, () => setHasGivenUp(true));
  const isInProgress = phase !== 'waitingForUrl' && phase !== 'over';
  useTimeout(isInProgress, PLAYBACK_TIMEOUT_MS, () => {
    logger.warning('Easter egg audio playback timed out');
    setHasGivenUp(true);
  });
  return phase === 'over';
}

/**
 * Plays a festival's greeting in the role's voice. Returns true when the greeting has ended, or if
 * it cannot be played.
 */
export function usePlayFestivalGreetingOnce(config: EasterEggConfig, voiceId?: string): boolean {
  const audio = useGreetingAudio(config, voiceId);
  const isPlaybackOver = usePlaySoundOnce(audio.kind === 'available' ? audio.url : undefined);
  return audio.kind === 'none' || isPlaybackOver;
}
