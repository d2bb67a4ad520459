import type { PlayerState, RecorderState } from './types';

export const INITIAL_PLAYER_STATE: PlayerState = {
  isLoaded: false,
  isPlaying: false,
  position: 0,
  duration: 0,
  hasEnded: false,
  hasFailed: false,
};

export const INITIAL_RECORDER_STATE: RecorderState = { isRecording: false, duration: 0, level: 0 };
