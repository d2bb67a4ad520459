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

/** Calls `onTimeout` when `isWaiting` has been true for the given time. */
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
 * failed, or reached a timeout.
 */
export function usePlaySoundOnce(url: string | undefined): boolean {
  const { isLoaded, isPlaying, hasEnded, hasFailed, play } = useAudioPlayer(url);
  const [hasTimedOut, setHasTimedOut] = useState(false);
  const isOver = hasEnded || hasFailed || hasTimedOut;

  useEffect(() => {
    if (!isLoaded) return;
    // Ignore errors: a device that does not support audio modes can still play the sound. The mode
    // need not be reset afterwards, because "playback" is the default.
    const modeChange = setAudioMode('playback').catch(() => undefined);
    // If the component has unmounted in the meantime, `play` does nothing.
    modeChange
      .then(play)
      .catch((error: unknown) => logger.error('Easter egg audio playback failed', error));
  }, [isLoaded, play]);

  useTimeout(isLoaded && !isPlaying && !isOver, SILENCE_TIMEOUT_MS, () => setHasTimedOut(true));
  useTimeout(url !== undefined && !isOver, PLAYBACK_TIMEOUT_MS, () => {
    logger.warning('Easter egg audio playback timed out');
    setHasTimedOut(true);
  });
  return isOver;
}
