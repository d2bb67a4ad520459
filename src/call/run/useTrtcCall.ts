import { useEffect, useState, useSyncExternalStore } from 'react';
import { canToggleControls } from './callButtons';
import { CallController } from './CallController';
import type { VoiceCall, VoiceCallOptions } from './types';

/**
 * Creates the voice call of a screen. The call ends when the screen unmounts. If `inputs` change
 * during the call, the call continues, and later requests use the new inputs.
 */
export function useTrtcCall(inputs: VoiceCallOptions): VoiceCall {
  const [controller] = useState(() => new CallController(inputs));
  useEffect(() => {
    return controller.mount();
  }, [controller]);
  // Update the controller after every render, since callers pass a new `inputs` object each time.
  useEffect(() => {
    controller.update(inputs);
  });
  const state = useSyncExternalStore(controller.view.subscribe, controller.view.getState);
  return {
    ...state,
    ...controller.operations,
    canToggleControls: canToggleControls(state),
  };
}
