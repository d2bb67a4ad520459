import { files } from '../files';
import { createObservableState } from './createObservableState';
import { INITIAL_PLAYER_STATE } from './initialStates';
import type { CreateAudioPlayer } from './types';

/** Ignores the option `downloadFirst`, because browsers control how much of a sound they buffer. */
export const createAudioPlayer: CreateAudioPlayer = (uri) => {
  const { change, ...state } = createObservableState(INITIAL_PLAYER_STATE);
  const audio = new Audio(files.toLoadableUri(uri));
  const controller = new AbortController();
  const listen = (event: keyof HTMLMediaElementEventMap, listener: () => void) =>
    audio.addEventListener(event, listener, { signal: controller.signal });

  listen('durationchange', () => {
    const isKnown = Number.isFinite(audio.duration);
    change({ duration: isKnown ? audio.duration : 0 });
  });
  // Count the sound as loaded as soon as its metadata is loaded, because some browsers load nothing
  // else until the user touches the page.
  listen('loadedmetadata', () => change({ isLoaded: true }));
  listen('timeupdate', () => change({ position: audio.currentTime }));
  listen('play', () => change({ isPlaying: true, hasEnded: false }));
  listen('pause', () => change({ isPlaying: false }));
  listen('ended', () => change({ isPlaying: false, hasEnded: true }));
  listen('error', () => change({ isLoaded: false, isPlaying: false, hasFailed: true }));

  return {
    ...state,
    play() {
      // If the browser refuses to play the sound, for example before the user has touched the page,
      // show the sound as paused.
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
      // Remove the source to free the element's buffer.
      audio.removeAttribute('src');
      audio.load();
    },
  };
};
