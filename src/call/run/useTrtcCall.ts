import { useEffect, useState, useSyncExternalStore } from 'react';
import { useRunOnUnmount } from '@/ui/kit/useRunOnUnmount';
import { Call } from './Call';
import { canToggleControls, interruptAI, toggleMute, toggleSpeaker } from './callButtons';
import { hangup, hangUpOnSignOut, joinCall, pauseSession } from './callLifecycle';
import type { VoiceCall, VoiceCallOptions } from './types';

/**
 * Creates the voice call of a screen. The call starts when `autoJoin` is or becomes true, and ends
 * when the screen unmounts or the user signs out. If `inputs` change during the call, the call
 * continues, and later requests use the new inputs.
 */
export function useTrtcCall(inputs: VoiceCallOptions): VoiceCall {
  const [call] = useState(() => new Call(inputs));
  // Update the inputs before the next effect, which uses them.
  useEffect(() => {
    call.updateInputs(inputs);
  });
  const { autoJoin = true } = inputs;
  useEffect(() => {
    if (autoJoin) void joinCall(call);
  }, [call, autoJoin]);
  useEffect(() => {
    return hangUpOnSignOut(call);
  }, [call]);
  useRunOnUnmount(() => void hangup(call));

  const state = useSyncExternalStore(call.view.subscribe, call.view.getState);
  return {
    ...state,
    canToggleControls: canToggleControls(state),
    joinCall: () => joinCall(call),
    pauseSession: () => pauseSession(call),
    hangup: () => hangup(call),
    interruptAI: () => interruptAI(call),
    toggleMute: () => toggleMute(call),
    toggleSpeaker: () => toggleSpeaker(call),
  };
}
