import { useMemo, useSyncExternalStore } from 'react';
import { createAudioPlayer } from './createAudioPlayer';
import { INITIAL_PLAYER_STATE } from './initialStates';
import type { AudioPlayer, PlayerOptions, PlayerState } from './types';

type PlayerControls = Pick<AudioPlayer, 'play' | 'pause' | 'seekTo'>;

/**
 * Creates a store for `useSyncExternalStore`. The sound is loaded when a component subscribes, and
 * released when the component unsubscribes.
 */
function createPlayerStore(uri: string | undefined, options: PlayerOptions) {
  let player: AudioPlayer | undefined;
  const controls: PlayerControls = {
    play: () => player?.play(),
    pause: () => player?.pause(),
    seekTo: async (seconds) => player?.seekTo(seconds),
  };
  return {
    controls,
    getState: () => player?.getState() ?? INITIAL_PLAYER_STATE,
    subscribe(listener: () => void) {
      if (!uri) return () => undefined;
      const newPlayer = createAudioPlayer(uri, options);
      player = newPlayer;
      const unsubscribe = newPlayer.subscribe(listener);
      return () => {
        unsubscribe();
        newPlayer.release();
        player = undefined;
      };
    },
  };
}

/**
 * Loads a sound while the component is mounted, and returns its state and controls. If the URI is
 * undefined, the controls do nothing.
 */
export function useAudioPlayer(
  uri: string | undefined,
  { downloadFirst }: PlayerOptions = {},
): PlayerState & PlayerControls {
  const { controls, getState, subscribe } = useMemo(
    () => createPlayerStore(uri, { downloadFirst }),
    [uri, downloadFirst],
  );
  const state = useSyncExternalStore(subscribe, getState);
  return { ...state, ...controls };
}
