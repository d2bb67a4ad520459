import { createAudioPlayer, type AudioPlayer } from 'expo-audio';
import type { PlayableSound, SoundOutput } from './deviceTypes';
import { callAudioNativeModule } from '../audio/callAudioNativeModule';

/** How often to check whether a sound is still playing. */
const SOUND_CHECK_INTERVAL_MS = 1000;
/**
 * After this many checks without progress, a sound counts as failed. The call then continues
 * without the sound, for example if a phone call blocks the playback.
 */
const MAX_CHECKS_WITHOUT_PROGRESS = 10;

interface PlaybackEventHandlers {
  /**
   * Called when the sound has loaded. Not called if the sound was already loaded when the handlers
   * were added.
   */
  onLoaded(): void;
  /** Called every second while the sound is paused, to try to continue the sound. */
  onPaused(): void;
  onEnded(): void;
  /** Called if the player reports an error, or if the sound is stuck. */
  onFailed(error: Error): void;
}

/**
 * Calls the handlers when the sound loads, pauses, ends or fails. Starts a timer to detect pauses,
 * and returns a function that stops this timer.
 */
function subscribeToPlaybackEvents(
  player: AudioPlayer,
  { onLoaded, onPaused, onEnded, onFailed }: PlaybackEventHandlers,
): () => void {
  let hasLoaded = player.isLoaded;
  let position = -1;
  let checksWithoutProgress = 0;

  const timer = setInterval(() => {
    checksWithoutProgress += 1;
    const isStuck = checksWithoutProgress >= MAX_CHECKS_WITHOUT_PROGRESS;
    if (isStuck) fail('The sound does not play');
    else if (!player.playing) onPaused();
  }, SOUND_CHECK_INTERVAL_MS);
  const stopChecks = () => clearInterval(timer);

  function fail(message: string): void {
    stopChecks();
    onFailed(new Error(message));
  }

  player.addListener('playbackStatusUpdate', (status) => {
    if (status.currentTime !== position) checksWithoutProgress = 0;
    position = status.currentTime;
    if (status.error) {
      fail(status.error);
      return;
    }
    if (status.isLoaded && !hasLoaded) {
      hasLoaded = true;
      onLoaded();
    }
    if (status.didJustFinish) {
      stopChecks();
      onEnded();
    }
  });
  return stopChecks;
}

/** Loads a sound. `getPlayVolume` returns the volume for playing it, from 0 to 1. */
function loadSound(url: string, getPlayVolume: () => number): PlayableSound {
  // Keep the phone's audio session active after the sound has ended, because the microphone uses
  // the same session.
  const player = createAudioPlayer(url, { updateInterval: 250, keepAudioSessionActive: true });
  /** Resolves the promise that `play` has returned. Called by `stop`. */
  let endPlaying = (): void => undefined;
  let isReleased = false;
  // Ignore an error. It only means that the sound is played at the volume for media instead of the
  // volume for calls.
  callAudioNativeModule?.soundAsCall?.(player).catch(() => undefined);

  function playIfPossible(): void {
    if (isReleased) return;
    // Wait until the sound has loaded, because `play` on Android immediately pauses other apps.
    if (!player.isLoaded) return;
    // Play nothing during a phone call. Otherwise, Android would play the role's voice over the
    // phone call.
    if (callAudioNativeModule?.isPhoneInCall?.()) return;
    try {
      player.play();
    } catch {
      // On iPhones, `play` throws during a phone call. Ignore the error, because this function is
      // called again every second.
    }
  }

  return {
    play: () =>
      new Promise<void>((resolve, reject) => {
        const stopWatching = subscribeToPlaybackEvents(player, {
          onLoaded: playIfPossible,
          // Something has paused the sound, such as an alarm or a restart of the microphone, so try
          // to continue.
          onPaused: playIfPossible,
          onEnded: resolve,
          onFailed: reject,
        });
        endPlaying = () => {
          stopWatching();
          resolve();
        };
        player.volume = getPlayVolume();
        playIfPossible();
      }),
    stop() {
      if (isReleased) return;
      isReleased = true;
      endPlaying();
      player.pause();
      // `remove` does not free the player's memory, so also call `release`.
      player.remove();
      player.release();
    },
  };
}

export function createSoundOutput(): SoundOutput {
  let playVolume = 1;
  return {
    load: (url) => loadSound(url, () => playVolume),
    /** Does not change the volume of a sound that is already playing. */
    setVolume(volume) {
      playVolume = Math.min(1, volume / 100);
    },
    getVolume: () => undefined,
    close: () => undefined,
  };
}
