import { createAudioPlayer, type AudioPlayer } from 'expo-audio';
import type { Sound, SoundOutput } from './deviceTypes';
import { nativeCallSound } from '../audio/nativeCallSound';

/** How often to check whether a sound is still playing. */
const SOUND_CHECK_INTERVAL_MS = 1000;
/** A sound counts as failed after this many checks without progress. */
const MAX_CHECKS_WITHOUT_PROGRESS = 10;

interface SoundHandlers {
  /** Called when the sound has loaded, and again at each later event of the player. */
  onLoaded(): void;
  /** Called at each regular check if the sound is not playing. */
  onPaused(): void;
  onEnded(): void;
  /** The player has reported an error, or the sound has made no progress for a long time. */
  onFailed(error: Error): void;
}

/** Reports what happens to a sound. Returns a function that ends the regular checks. */
function watchSound(
  player: AudioPlayer,
  { onLoaded, onPaused, onEnded, onFailed }: SoundHandlers,
): () => void {
  let position = -1;
  let checksWithoutProgress = 0;
  player.addListener('playbackStatusUpdate', (status) => {
    if (status.error) onFailed(new Error(status.error));
    if (status.isLoaded) onLoaded();
    if (status.didJustFinish) onEnded();
    if (status.currentTime !== position) checksWithoutProgress = 0;
    position = status.currentTime;
  });
  const timer = setInterval(() => {
    checksWithoutProgress += 1;
    const isStuck = checksWithoutProgress >= MAX_CHECKS_WITHOUT_PROGRESS;
    if (isStuck) onFailed(new Error('The sound does not play'));
    else if (!player.playing) onPaused();
  }, SOUND_CHECK_INTERVAL_MS);
  return () => clearInterval(timer);
}

/** Loads a sound. `getPlayVolume` returns the volume for playing it, from 0 to 1. */
function loadSound(url: string, getPlayVolume: () => number): Sound {
  // Keep the audio session active between two sentences, because the microphone uses it.
  const player = createAudioPlayer(url, { updateInterval: 250, keepAudioSessionActive: true });
  let stopWatching = (): void => undefined;
  /**
   * The state of the sound. Also "started" if the system has refused to start it. `onPaused` then
   * tries again.
   */
  let state: 'notStarted' | 'started' | 'released' = 'notStarted';
  // Ignore an error. It only means that the sound is played at the volume for media instead of the
  // volume for calls.
  nativeCallSound?.soundAsCall?.(player).catch(() => undefined);

  function startIfPossible(): void {
    if (state === 'released') return;
    // Wait until the sound has loaded, because `play` on Android immediately pauses other apps.
    if (!player.isLoaded) return;
    // Do not start during a phone call, because Android would mix the role's voice into the phone
    // call.
    if (nativeCallSound?.isPhoneInCall?.()) return;
    state = 'started';
    try {
      player.play();
    } catch {
      // On iPhones, `play` throws during a phone call. Ignore this, because the next check tries
      // again.
    }
  }

  return {
    play: () =>
      new Promise<void>((resolve, reject) => {
        stopWatching = watchSound(player, {
          onLoaded() {
            if (state === 'notStarted') startIfPossible();
          },
          // An alarm or a restart of the microphone has paused the sound, so continue it.
          onPaused: startIfPossible,
          onEnded: resolve,
          onFailed: reject,
        });
        player.volume = getPlayVolume();
        startIfPossible();
      }),
    /** Stops the sound. If it has not ended yet, the promise of `play` never settles. */
    stop() {
      if (state === 'released') return;
      state = 'released';
      stopWatching();
      player.pause();
      // Also call `release`, because `remove` only removes the player from the library's list and
      // does not free its memory.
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
