import { useEffect, useEffectEvent, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { setAudioMode, useAudioPlayer } from '@/platform/audio';

/**
 * The max time for loading and playing the sound, in milliseconds. Needed because some players do
 * not report the end of playback.
 */
const PLAYBACK_TIMEOUT_MS = 30_000;
/**
 * How long a loaded sound may be silent, before or during playback, in milliseconds. Needed because
 * browsers may block playback without an error.
 */
const SILENCE_TIMEOUT_MS = 1500;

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
 * Plays a sound once, as soon as its URL is known. Returns whether the sound is over: it has ended,
 * failed, or reached the timeout.
 */
export function usePlaySoundOnce(url: string | undefined): boolean {
  const player = useAudioPlayer(url);
  const { isLoaded, isPlaying, hasEnded, hasFailed } = player;
  const [hasGivenUp, setHasGivenUp] = useState(false);
  const isOver = hasEnded || hasFailed || hasGivenUp;

  const startPlayback = useEffectEvent(async () => {
    // Ignore errors: a device that does not support audio modes can still play the sound. The mode
    // need not be reset afterwards, because "playback" is the default.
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

  const isSilent = isLoaded && !isPlaying && !isOver;
  useTimeout(isSilent, SILENCE_TIMEOUT_MS, () => setHasGivenUp(true));
  const isInProgress = url !== undefined && !isOver;
  useTimeout(isInProgress, PLAYBACK_TIMEOUT_MS, () => {
    logger.warning('Easter egg audio playback timed out');
    setHasGivenUp(true);
  });
  return isOver;
}
