import { useEffect, useState, useSyncExternalStore } from 'react';
import { CallRun } from './CallRun';
import type { CallInputs, TrtcCall } from './types';

/** The call of this screen. It ends with the screen, and with nothing else that is drawn anew. */
export function useTrtcCall(inputs: CallInputs): TrtcCall {
  const [run] = useState(() => new CallRun(inputs));
  useEffect(() => run.open(), [run]);
  useEffect(() => run.update(inputs));
  const state = useSyncExternalStore(run.view.subscribe, run.view.getState);
  return {
    ...state,
    ...run.operations,
    canToggleControls: state.phase === 'connecting' || state.phase === 'joined',
  };
}
