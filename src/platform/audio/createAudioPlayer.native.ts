import { createAudioPlayer as createPlayer } from 'expo-audio';
import { CryptoDigestAlgorithm, digestStringAsync } from 'expo-crypto';
import { nativeCallSound } from '../call-room/nativeCallSound';
import { files } from '../files';
import { createObservable } from './createObservable';
import { SILENT } from './initialStates';
import type { CreateAudioPlayer } from './types';

/** Milliseconds between two reports of the position. */
const REPORT_EVERY = 250;

/** Where the whole sound is on the device, now and the next time. */
async function download(uri: string): Promise<string> {
  // iPhones play no file without an ending.
  const [ending = '.mp3'] = /\.\w+$/.exec(new URL(uri).pathname) ?? [];
  const name = await digestStringAsync(CryptoDigestAlgorithm.SHA256, uri);
  const file = `${files.cacheDirectory}sound-${name}${ending}`;
  if ((await files.getInfo(file)).exists) return file;
  const { status } = await files.download(uri, file);
  return status === 200 ? file : uri;
}

export const createAudioPlayer: CreateAudioPlayer = (address, { downloadFirst } = {}) => {
  const uri = files.toLoadableUri(address);
  const isFetched = !!downloadFirst && /^https?:/i.test(uri);
  const { change, ...state } = createObservable(SILENT);
  const player = createPlayer(isFetched ? null : uri, {
    updateInterval: REPORT_EVERY,
    // Otherwise an iPhone that pauses one sound silences the next one, or deafens a recording.
    keepAudioSessionActive: true,
  });
  nativeCallSound?.pauseWithHeadphones?.(player).catch(() => undefined);
  let isReleased = false;
  /** It was asked to play while it loads. */
  let isDue = false;

  function play(): void {
    if (isReleased) return;
    isDue = !state.getState().isLoaded;
    // From here on Android silences other apps, until a sound has been heard.
    if (isDue) return;
    try {
      player.play();
    } catch {
      // An iPhone refuses during a phone call, and the player stays as it is: paused.
    }
  }

  player.addListener('playbackStatusUpdate', (status) => {
    if (isReleased) return;
    change({
      // Android's player fills itself anew after each step to another place, and says so.
      isLoaded: !status.error && (status.isLoaded || state.getState().isLoaded),
      isPlaying: status.playing,
      position: status.currentTime,
      duration: status.duration,
      // Only one report tells of the end, and only one of a failure.
      hasEnded: status.didJustFinish || (state.getState().hasEnded && !status.playing),
      hasFailed: !!status.error || (state.getState().hasFailed && !status.isLoaded),
    });
    if (isDue && status.isLoaded) play();
  });
  if (isFetched) {
    // What cannot be fetched fails in the player, which tells of it.
    const loading = download(uri).catch(() => uri);
    void loading.then((file) => {
      if (!isReleased) player.replace(file);
    });
  }

  return {
    ...state,
    play,
    pause() {
      isDue = false;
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
      // This only takes it off the library's list of players.
      player.remove();
      player.release();
    },
  };
};
