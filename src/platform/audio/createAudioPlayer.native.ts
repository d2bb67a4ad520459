import { createAudioPlayer as createPlayer } from 'expo-audio';
import { createObservable } from './createObservable';
import { SILENT } from './initialStates';
import type { CreateAudioPlayer } from './types';

/** Milliseconds between two reports of the position. */
const REPORT_EVERY = 250;

export const createAudioPlayer: CreateAudioPlayer = (uri, { downloadFirst } = {}) => {
  const { change, ...state } = createObservable(SILENT);
  const player = createPlayer(uri, { updateInterval: REPORT_EVERY, downloadFirst });
  player.addListener('playbackStatusUpdate', (status) =>
    change({
      isLoaded: status.isLoaded,
      isPlaying: status.playing,
      position: status.currentTime,
      duration: status.duration,
      // Only one report tells of the end.
      hasEnded: status.didJustFinish || (state.getState().hasEnded && !status.playing),
      hasFailed: !!status.error,
    }),
  );
  return {
    ...state,
    play: () => player.play(),
    pause: () => player.pause(),
    async seekTo(seconds) {
      await player.seekTo(seconds);
      change({ position: seconds, hasEnded: false });
    },
    release: () => player.remove(),
  };
};
