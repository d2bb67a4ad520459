import { createAudioPlayer, type AudioPlayer } from 'expo-audio';
import type { Sound, SoundOutput } from './deviceTypes';
import { nativeCallSound } from '../audio/nativeCallSound';

/** How often to check whether a sound is still playing. */
const SOUND_CHECK_INTERVAL_MS = 1000;
/**
 * A sound counts as failed after this many checks without progress. During a long phone call, the
 * role's sentences therefore fail one after another, and the conversation continues without them.
 */
const MAX_CHECKS_WITHOUT_PROGRESS = 10;

interface SoundHandlers {
  /** Called once, unless the sound is already loaded. */
  onLoaded(): void;
  /** Called at each regular check if the sound is not playing. */
  onPaused(): void;
  onEnded(): void;
  /** The player has reported an error, or the sound has made no progress for a long time. */
  onFailed(error: Error): void;
}

/**
 * Reports what happens to a sound. Checks regularly whether it is playing, until it ends or fails,
 * or until the returned function is called.
 */
function watchSound(
  player: AudioPlayer,
  { onLoaded, onPaused, onEnded, onFailed }: SoundHandlers,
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
function loadSound(url: string, getPlayVolume: () => number): Sound {
  // Keep the audio session active between two sentences, because the microphone uses it.
  const player = createAudioPlayer(url, { updateInterval: 250, keepAudioSessionActive: true });
  /** Ends the promise of `play`. */
  let endPlaying = (): void => undefined;
  let isReleased = false;
  // Ignore an error. It only means that the sound is played at the volume for media instead of the
  // volume for calls.
  nativeCallSound?.soundAsCall?.(player).catch(() => undefined);

  function playIfPossible(): void {
    if (isReleased) return;
    // Wait until the sound has loaded, because `play` on Android immediately pauses other apps.
    if (!player.isLoaded) return;
    // Do not start during a phone call, because Android would mix the role's voice into the phone
    // call.
    if (nativeCallSound?.isPhoneInCall?.()) return;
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
        const stopWatching = watchSound(player, {
          onLoaded: playIfPossible,
          // An alarm, a phone call or a restart of the microphone has paused the sound, or has
          // prevented its start, so try again.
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
    /** Applies from the next sound on. */
    setVolume(volume) {
      playVolume = Math.min(1, volume / 100);
    },
    getVolume: () => undefined,
    close: () => undefined,
  };
}
