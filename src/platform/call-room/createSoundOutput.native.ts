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

/**
 * Plays a sound as soon as it has loaded. Resolves when the sound has ended or `signal` is aborted.
 * Rejects if the sound fails or is stuck. Repeats `tryToPlay`, because an alarm or a restart of the
 * microphone may pause the sound.
 */
function playToEnd(player: AudioPlayer, signal: AbortSignal, tryToPlay: () => void): Promise<void> {
  return new Promise((resolve, reject) => {
    let hasLoaded = player.isLoaded;
    let position = -1;
    let checksWithoutProgress = 0;

    const timer = setInterval(() => {
      checksWithoutProgress += 1;
      const isStuck = checksWithoutProgress >= MAX_CHECKS_WITHOUT_PROGRESS;
      if (isStuck) end(new Error('The sound does not play'));
      else if (!player.playing) tryToPlay();
    }, SOUND_CHECK_INTERVAL_MS);

    const statusListener = player.addListener('playbackStatusUpdate', (status) => {
      if (status.currentTime !== position) checksWithoutProgress = 0;
      position = status.currentTime;
      if (status.error) {
        end(new Error(status.error));
      } else if (status.didJustFinish) {
        end();
      } else if (status.isLoaded && !hasLoaded) {
        hasLoaded = true;
        tryToPlay();
      }
    });

    function end(error?: Error): void {
      clearInterval(timer);
      statusListener.remove();
      if (error) reject(error);
      else resolve();
    }
    signal.addEventListener('abort', () => end());
    tryToPlay();
  });
}

/** Loads a sound. `getPlayVolume` returns the volume for playing it, from 0 to 1. */
function loadSound(url: string, getPlayVolume: () => number): PlayableSound {
  // Keep the phone's audio session active after the sound has ended, because the microphone uses
  // the same session.
  const player = createAudioPlayer(url, { updateInterval: 250, keepAudioSessionActive: true });
  /** Aborted by `stop`, which releases the player. The player must not be used after that. */
  const controller = new AbortController();
  const { signal } = controller;
  // Ignore errors. They only mean that the phone plays the sound at the media volume instead of the
  // call volume.
  callAudioNativeModule?.soundAsCall?.(player).catch(() => undefined);

  function playIfPossible(): void {
    // Wait until the sound has loaded, because `play` on Android immediately pauses other apps.
    if (!player.isLoaded) return;
    // Play nothing during a phone call. Otherwise, Android would play the role's voice over the
    // phone call.
    if (callAudioNativeModule?.isPhoneInCall?.()) return;
    try {
      player.play();
    } catch {
      // On iPhones, `play` throws during a phone call. Ignore the error, because `playToEnd` tries
      // again every second.
    }
  }

  return {
    async play() {
      if (signal.aborted) return;
      player.volume = getPlayVolume();
      await playToEnd(player, signal, playIfPossible);
    },
    stop() {
      if (signal.aborted) return;
      controller.abort();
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
