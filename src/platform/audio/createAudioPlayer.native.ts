import { createAudioPlayer as createNativePlayer, type AudioStatus } from 'expo-audio';
import { files } from '../files';
import { callAudioNativeModule } from './callAudioNativeModule';
import { createObservableState } from './createObservableState';
import { downloadToCache } from './downloadToCache';
import { INITIAL_PLAYER_STATE } from './initialStates';
import type { CreateAudioPlayer, PlayerState } from './types';

/** How often the native player reports its position. */
const STATUS_INTERVAL_MS = 250;

const getNextPlayerState = (previous: PlayerState, status: AudioStatus): PlayerState => ({
  // Once a sound has loaded, keep it loaded until an error: Android reports `isLoaded: false` after
  // each seek, while it fills its buffer again.
  isLoaded: !status.error && (status.isLoaded || previous.isLoaded),
  isPlaying: status.playing,
  position: status.currentTime,
  duration: status.duration,
  // The native player reports the end of a sound and each error only once, so keep the flags:
  // `hasEnded` until the sound plays again, and `hasFailed` until the sound has loaded.
  hasEnded: status.didJustFinish || (previous.hasEnded && !status.playing),
  hasFailed: !!status.error || (previous.hasFailed && !status.isLoaded),
});

export const createAudioPlayer: CreateAudioPlayer = (storedUri, { downloadFirst } = {}) => {
  const uri = files.toLoadableUri(storedUri);
  const needsDownload = !!downloadFirst && /^https?:/i.test(uri);
  const { change, ...state } = createObservableState(INITIAL_PLAYER_STATE);
  const player = createNativePlayer(needsDownload ? null : uri, {
    updateInterval: STATUS_INTERVAL_MS,
    // Keep the audio session active. Otherwise, pausing one sound on an iPhone also silences the
    // next sound or a running recording.
    keepAudioSessionActive: true,
  });
  // Pause the sound when headphones are disconnected. Ignore errors, because the sound also works
  // without this feature.
  callAudioNativeModule?.pauseWithHeadphones?.(player).catch(() => undefined);
  /** Whether `release` was called. The native player must not be used after that. */
  let isReleased = false;
  /** Whether `play` was called before the sound had loaded. */
  let shouldPlayWhenLoaded = false;

  function playLoadedSound(): void {
    try {
      player.play();
    } catch {
      // On iPhones, `play` throws during a phone call. Ignore this, so that the sound stays paused.
    }
  }

  player.addListener('playbackStatusUpdate', (status) => {
    if (isReleased) return;
    change(getNextPlayerState(state.getState(), status));
    if (shouldPlayWhenLoaded && state.getState().isLoaded) {
      shouldPlayWhenLoaded = false;
      playLoadedSound();
    }
  });

  async function loadDownloaded(): Promise<void> {
    // If the download fails, play the original URL, so that the player reports the error.
    const source = await downloadToCache(uri).catch(() => uri);
    if (!isReleased) player.replace(source);
  }
  if (needsDownload) void loadDownloaded();

  return {
    ...state,
    play() {
      if (isReleased) return;
      // If the sound is still loading, play it later. On Android, calling `play` too early would
      // pause other apps before there is any sound.
      shouldPlayWhenLoaded = !state.getState().isLoaded;
      if (!shouldPlayWhenLoaded) playLoadedSound();
    },
    pause() {
      shouldPlayWhenLoaded = false;
      if (!isReleased) player.pause();
    },
    async seekTo(seconds) {
      if (isReleased) return;
      await player.seekTo(seconds);
      if (!isReleased) change({ position: seconds, hasEnded: false });
    },
    release() {
      if (isReleased) return;
      isReleased = true;
      shouldPlayWhenLoaded = false;
      player.pause();
      // `remove` does not free the player's memory, so also call `release`.
      player.remove();
      player.release();
    },
  };
};
