import { createAudioPlayer as createNativePlayer } from 'expo-audio';
import { CryptoDigestAlgorithm, digestStringAsync } from 'expo-crypto';
import { nativeCallSound } from '../call-room/nativeCallSound';
import { files } from '../files';
import { createObservable } from './createObservable';
import { INITIAL_PLAYER_STATE } from './initialStates';
import type { CreateAudioPlayer } from './types';

/** How often the native player reports its position. */
const STATUS_INTERVAL_MS = 250;

/**
 * Downloads a sound into the cache, unless it is already there. Returns its local address, or the
 * remote one if the server refuses.
 */
async function downloadToCache(url: string): Promise<string> {
  // iPhones do not play files without an extension.
  const [extension = '.mp3'] = /\.\w+$/.exec(new URL(url).pathname) ?? [];
  const name = await digestStringAsync(CryptoDigestAlgorithm.SHA256, url);
  const file = `${files.cacheDirectory}sound-${name}${extension}`;
  const cached = await files.getInfo(file);
  if (cached.exists) return file;
  const { status } = await files.download(url, file);
  return status === 200 ? file : url;
}

export const createAudioPlayer: CreateAudioPlayer = (address, { downloadFirst } = {}) => {
  const uri = files.toLoadableUri(address);
  const isDownloaded = !!downloadFirst && /^https?:/i.test(uri);
  const { change, ...state } = createObservable(INITIAL_PLAYER_STATE);
  const player = createNativePlayer(isDownloaded ? null : uri, {
    updateInterval: STATUS_INTERVAL_MS,
    // Otherwise, pausing a sound on an iPhone also silences the next sound or a running recording.
    keepAudioSessionActive: true,
  });
  nativeCallSound?.pauseWithHeadphones?.(player).catch(() => undefined);
  let isReleased = false;
  /** Whether `play` was called before the sound had loaded. */
  let shouldPlayWhenLoaded = false;

  function play(): void {
    if (isReleased) return;
    shouldPlayWhenLoaded = !state.getState().isLoaded;
    // On Android, the native `play` pauses other apps at once, so wait until there is a sound.
    if (shouldPlayWhenLoaded) return;
    try {
      player.play();
    } catch {
      // iPhones refuse to play during a phone call. The player stays paused.
    }
  }

  player.addListener('playbackStatusUpdate', (status) => {
    if (isReleased) return;
    const previous = state.getState();
    change({
      // Android reports `isLoaded: false` after each seek, while it fills its buffer again.
      isLoaded: !status.error && (status.isLoaded || previous.isLoaded),
      isPlaying: status.playing,
      position: status.currentTime,
      duration: status.duration,
      // The end and an error are reported only once, so keep them until the state changes.
      hasEnded: status.didJustFinish || (previous.hasEnded && !status.playing),
      hasFailed: !!status.error || (previous.hasFailed && !status.isLoaded),
    });
    if (shouldPlayWhenLoaded && status.isLoaded) play();
  });

  async function loadDownloaded(): Promise<void> {
    // After a failed download, the player gets the remote address and reports the error itself.
    const source = await downloadToCache(uri).catch(() => uri);
    if (!isReleased) player.replace(source);
  }
  if (isDownloaded) void loadDownloaded();

  return {
    ...state,
    play,
    pause() {
      shouldPlayWhenLoaded = false;
      if (!isReleased) player.pause();
    },
    async seekTo(seconds) {
      if (isReleased) return;
      await player.seekTo(seconds);
      change({ position: seconds, hasEnded: false });
    },
    release() {
      if (isReleased) return;
      isReleased = true;
      player.pause();
      // `remove` only takes the player off the library's list. `release` frees its memory.
      player.remove();
      player.release();
    },
  };
};
