import { useMemo, useState, useSyncExternalStore } from 'react';
import { createVoiceClip, type VoiceClip, type VoiceClipState } from './createVoiceClip';

/** A clip that takes turns with all others. The prefix tells what kind of place it stands in. */
export function useVoiceClip(
  uri: string | undefined,
  prefix: string,
): VoiceClipState & Pick<VoiceClip, 'toggle' | 'pause'> {
  const [instanceId] = useState(() => prefix + Math.random().toString(36).slice(2));
  const clip = useMemo(() => createVoiceClip(instanceId, uri), [instanceId, uri]);
  const state = useSyncExternalStore(clip.subscribe, clip.getState);
  return { ...state, toggle: clip.toggle, pause: clip.pause };
}
