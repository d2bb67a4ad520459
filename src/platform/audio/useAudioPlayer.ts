import { useMemo, useSyncExternalStore } from 'react';
import { createAudioPlayer } from './createAudioPlayer';
import { INITIAL_PLAYER_STATE } from './initialStates';
import type { AudioPlayer, PlayerOptions, PlayerState } from './types';

type PlayerControls = Pick<AudioPlayer, 'play' | 'pause' | 'seekTo'>;

/**
 * Creates a store for one `useSyncExternalStore`. The sound is loaded when the component
 * subscribes, and released when the component unsubscribes. At other times, the controls do
 * nothing.
 */
function createPlayerStore(uri: string | undefined, options: PlayerOptions) {
  let player: AudioPlayer | undefined;
  let notifyComponent = (): void => undefined;

  function loadSound(): void {
    if (!uri) return;
    player = createAudioPlayer(uri, options);
    player.subscribe(notifyComponent);
  }

  function releaseSound(): void {
    player?.release();
    player = undefined;
  }

  const controls: PlayerControls = {
    play() {
      if (player?.getState().hasFailed) {
        // A failed player cannot play any more, so try again with a new player.
        releaseSound();
        loadSound();
        notifyComponent();
      }
      player?.play();
    },
    pause: () => player?.pause(),
    seekTo: async (seconds) => player?.seekTo(seconds),
  };
  return {
    controls,
    getState: () => player?.getState() ?? INITIAL_PLAYER_STATE,
    subscribe(listener: () => void) {
      notifyComponent = listener;
      loadSound();
      return releaseSound;
    },
  };
}

/**
 * Keeps a sound loaded while the component is mounted, and returns its state and controls. If
 * loading has failed, `play` tries again. If the URI is undefined, the controls do nothing.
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
