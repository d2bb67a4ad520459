import type { PlayerState, RecorderState } from './types';

export const SILENT: PlayerState = {
  isLoaded: false,
  isPlaying: false,
  position: 0,
  duration: 0,
  hasEnded: false,
  hasFailed: false,
};

export const IDLE: RecorderState = { isRecording: false, duration: 0, level: 0 };
