import { useMemo, useSyncExternalStore } from 'react';
import { createAudioPlayer } from './createAudioPlayer';
import { SILENT } from './initialStates';
import type { AudioPlayer, PlayerOptions, PlayerState } from './types';

type Controls = Pick<AudioPlayer, 'play' | 'pause' | 'seekTo'>;

/** A player that exists only while a component watches it. */
function playWhileWatched(uri: string | undefined, options: PlayerOptions) {
  let player: AudioPlayer | undefined;
  const controls: Controls = {
    play: () => player?.play(),
    pause: () => player?.pause(),
    seekTo: async (seconds) => player?.seekTo(seconds),
  };
  return {
    controls,
    getState: () => player?.getState() ?? SILENT,
    subscribe(listener: () => void) {
      const own = uri ? createAudioPlayer(uri, options) : undefined;
      player = own;
      const unsubscribe = own?.subscribe(listener);
      return () => {
        unsubscribe?.();
        own?.release();
        player = undefined;
      };
    },
  };
}

/** One sound for as long as the component lives, and its state. Without an address it is silent. */
export function useAudioPlayer(
  uri: string | undefined,
  { downloadFirst }: PlayerOptions = {},
): PlayerState & Controls {
  const { controls, getState, subscribe } = useMemo(
    () => playWhileWatched(uri, { downloadFirst }),
    [uri, downloadFirst],
  );
  return { ...useSyncExternalStore(subscribe, getState), ...controls };
}
