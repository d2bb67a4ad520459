import { createAudioPlayer } from 'expo-audio';
import type { Sound, SoundOutput } from './deviceTypes';
import { nativeCallSound } from './nativeCallSound';

/** How often to check whether a sound is still playing. */
const CHECK_INTERVAL_MS = 1000;
/** A sound counts as failed after this many checks without progress. */
const MAX_CHECKS_WITHOUT_PROGRESS = 10;

/** Loads a sound. `getPlayVolume` returns the volume for playing it, from 0 to 1. */
function loadSound(url: string, getPlayVolume: () => number): Sound {
  // Keep the audio session active between two sentences, because the microphone uses it.
  const player = createAudioPlayer(url, { updateInterval: 250, keepAudioSessionActive: true });
  let checkTimer: ReturnType<typeof setInterval> | undefined;
  let isReleased = false;
  let hasStarted = false;
  // Ignore a failure. The sound then has the volume for media instead of the volume for calls.
  nativeCallSound?.soundAsCall?.(player).catch(() => undefined);

  function startIfPossible(): void {
    if (isReleased) return;
    // Wait until the sound has loaded, because `play` on Android immediately pauses other apps.
    if (!player.isLoaded) return;
    // Do not start during a phone call, because Android would play the role's voice into it.
    if (nativeCallSound?.isPhoneInCall?.()) return;
    hasStarted = true;
    try {
      player.play();
    } catch {
      // On iPhones, `play` throws during a phone call. The next check tries again.
    }
  }

  return {
    play: () =>
      new Promise<void>((resolve, reject) => {
        let position = -1;
        let checksWithoutProgress = 0;
        player.addListener('playbackStatusUpdate', (status) => {
          if (status.error) reject(new Error(status.error));
          if (status.isLoaded && !hasStarted) startIfPossible();
          if (status.didJustFinish) resolve();
          if (status.currentTime !== position) checksWithoutProgress = 0;
          position = status.currentTime;
        });
        checkTimer = setInterval(() => {
          checksWithoutProgress += 1;
          if (checksWithoutProgress >= MAX_CHECKS_WITHOUT_PROGRESS) {
            reject(new Error('The sound does not play'));
          } else if (!player.playing) {
            // The sound was paused by an alarm or by a restart of the microphone, so continue it.
            startIfPossible();
          }
        }, CHECK_INTERVAL_MS);
        player.volume = getPlayVolume();
        startIfPossible();
      }),
    stop() {
      if (isReleased) return;
      isReleased = true;
      clearInterval(checkTimer);
      player.pause();
      // `remove` only removes the player from the library's list. Only `release` frees its memory.
      player.remove();
      player.release();
    },
  };
}

export function createSoundOutput(): SoundOutput {
  let playVolume = 1;
  return {
    load: (url) => loadSound(url, () => playVolume),
    setVolume(volume) {
      playVolume = Math.min(1, volume / 100);
    },
    getVolume: () => undefined,
    close: () => undefined,
  };
}
