import { useMemo, useState, useSyncExternalStore } from 'react';
import {
  createVoiceClipPlayer,
  type VoiceClipPlayer,
  type VoiceClipPlayerState,
} from './createVoiceClipPlayer';

/**
 * Returns the state and controls of a voice clip. Starting a clip stops all others. The clip's id
 * begins with `prefix`, for example "fav-voice-", to make logs readable.
 */
export function useVoiceClipPlayer(
  uri: string | undefined,
  prefix: string,
): VoiceClipPlayerState & Pick<VoiceClipPlayer, 'toggle' | 'pause'> {
  const [instanceId] = useState(() => prefix + Math.random().toString(36).slice(2));
  const clip = useMemo(() => createVoiceClipPlayer(instanceId, uri), [instanceId, uri]);
  const state = useSyncExternalStore(clip.subscribe, clip.getState);
  return { ...state, toggle: clip.toggle, pause: clip.pause };
}
