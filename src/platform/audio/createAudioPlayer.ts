import { files } from '../files';
import { createObservable } from './createObservable';
import { INITIAL_PLAYER_STATE } from './initialStates';
import type { CreateAudioPlayer } from './types';

/** Ignores the option `downloadFirst`, because browsers control how much of a sound they buffer. */
export const createAudioPlayer: CreateAudioPlayer = (uri) => {
  const { change, ...state } = createObservable(INITIAL_PLAYER_STATE);
  const audio = new Audio(files.toLoadableUri(uri));
  const controller = new AbortController();
  const listen = (event: keyof HTMLMediaElementEventMap, listener: () => void) =>
    audio.addEventListener(event, listener, { signal: controller.signal });

  listen('durationchange', () => {
    change({ duration: Number.isFinite(audio.duration) ? audio.duration : 0 });
  });
  // Some browsers load only the metadata until the user touches the page, so count the sound as
  // loaded.
  listen('loadedmetadata', () => change({ isLoaded: true }));
  listen('timeupdate', () => change({ position: audio.currentTime }));
  listen('play', () => change({ isPlaying: true, hasEnded: false }));
  listen('pause', () => change({ isPlaying: false }));
  listen('ended', () => change({ isPlaying: false, hasEnded: true }));
  listen('error', () => change({ isLoaded: false, isPlaying: false, hasFailed: true }));

  return {
    ...state,
    play() {
      // `play` rejects if the user has not touched the page yet, or if `pause` is called before the
      // sound starts.
      audio.play().catch(() => change({ isPlaying: false }));
    },
    pause: () => audio.pause(),
    async seekTo(seconds) {
      audio.currentTime = seconds;
      change({ position: seconds, hasEnded: false });
    },
    release() {
      controller.abort();
      audio.pause();
      // Removing the source frees the buffer of the element.
      audio.removeAttribute('src');
      audio.load();
    },
  };
};
