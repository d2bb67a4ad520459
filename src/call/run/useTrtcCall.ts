import { useEffect, useState, useSyncExternalStore } from 'react';
import { useRunOnUnmount } from '@/ui/kit/useRunOnUnmount';
import { Call } from './Call';
import { canToggleControls, interruptAI, toggleMute, toggleSpeaker } from './callButtons';
import { hangup, hangUpOnSignOut, joinCall, pauseSession } from './callLifecycle';
import type { VoiceCall, VoiceCallOptions } from './types';

/**
 * Starts the call as soon as `autoJoin` is true. Ends the call when the screen unmounts or the user
 * signs out. Later requests of the call use the latest `inputs`.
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
