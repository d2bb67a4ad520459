import { files } from '../files';
import { createObservable } from './createObservable';
import { SILENT } from './initialStates';
import type { CreateAudioPlayer } from './types';

/** The browser itself decides how much of a sound it loads ahead. */
export const createAudioPlayer: CreateAudioPlayer = (uri) => {
  const { change, ...state } = createObservable(SILENT);
  const media = new Audio(files.toLoadableUri(uri));
  const end = new AbortController();
  const on = (event: keyof HTMLMediaElementEventMap, tell: () => void) =>
    media.addEventListener(event, tell, { signal: end.signal });

  on('durationchange', () => {
    change({ duration: Number.isFinite(media.duration) ? media.duration : 0 });
  });
  // Some browsers load no more than this before the first touch.
  on('loadedmetadata', () => change({ isLoaded: true }));
  on('timeupdate', () => change({ position: media.currentTime }));
  on('play', () => change({ isPlaying: true, hasEnded: false }));
  on('pause', () => change({ isPlaying: false }));
  on('ended', () => change({ isPlaying: false, hasEnded: true }));
  on('error', () => change({ isLoaded: false, isPlaying: false, hasFailed: true }));

  return {
    ...state,
    play() {
      // It is refused when the user has not touched the page yet, and when a pause comes before it.
      media.play().catch(() => change({ isPlaying: false }));
    },
    pause: () => media.pause(),
    async seekTo(seconds) {
      media.currentTime = seconds;
      change({ position: seconds, hasEnded: false });
    },
    release() {
      end.abort();
      media.pause();
      media.removeAttribute('src');
      media.load();
    },
  };
};
