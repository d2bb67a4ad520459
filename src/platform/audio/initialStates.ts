/*
 * Defines a player state in which nothing is loaded, playing or failed.
 */
import type { PlayerState } from './types';

export const INITIAL_PLAYER_STATE: PlayerState = {
  isLoaded: false,
  isPlaying: false,
  position: 0,
  duration: 0,
  hasEnded: false,
  hasFailed: false,
};
