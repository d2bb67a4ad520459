import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import type { TrtcCall } from '../run';
import type { CallStage } from './callProgress';
import { useAddCallRecord } from './useAddCallRecord';
import type { CallProgress } from './useCallProgress';
import { useCallTimeLimit } from './useCallTimeLimit';
import { useLeaveCall, type LeaveCallFunction } from './useLeaveCall';
import { CALL_TOAST_OPTIONS } from './useNetworkWarning';

interface CallEndOptions {
  contact: Contact;
  call: TrtcCall;
  /** The duration of the call so far, in seconds. */
  seconds: number;
  progress: CallProgress;
}

type CallEndReason =
  /** The server has refused to start the call. */
  | 'refused'
  /** The call has failed while it was connected. */
  | 'failed'
  /** The user has been silent for five minutes. */
  | 'inactive';

/** Returns why the screen must close, or undefined if it stays open. */
function getEndReason(call: TrtcCall, stage: CallStage): CallEndReason | undefined {
  if (call.startRejected) return 'refused';
  // If the call fails before it is connected, the screen stays open and shows the error.
  if (call.phase === 'error' && call.connectedAt !== undefined) return 'failed';
  return call.inactivityTimedOut && stage === 'calling' ? 'inactive' : undefined;
}

/** Whether to add a record of the call to the chat if the call ends at this stage. */
function needsCallRecord({ startRejected }: TrtcCall, stage: CallStage): boolean {
  // Only a call that is starting or running still needs a record. In all other stages, there is no
  // call yet, or `useCallTimeLimit` has already added the record.
  const isStartingOrRunning = stage === 'checking' || stage === 'calling';
  return isStartingOrRunning && !startRejected;
}

/**
 * Ends the call, adds its record to the chat, and closes the screen. A call can end in these ways:
 * - `useCallEnd`: the server refuses the call, the connection fails, or the user is silent.
 * - `useCallTimeLimit`: the time is up. Adds the record itself, since the screen may stay open.
 * - `useLeaveCall`: the screen or the page closes.
 * - The user presses a button, which calls the returned function.
 */
export function useCallEnd({
  contact,
  call,
  seconds,
  progress,
}: CallEndOptions): LeaveCallFunction {
  const { t } = useTranslation();
  const { stage } = progress;
  const addCallRecord = useAddCallRecord(contact);
  const needsRecord = needsCallRecord(call, stage);
  const leave = useLeaveCall({ call, needsRecord, addCallRecord });
  useCallTimeLimit({ call, seconds, progress, addCallRecord, leave });

  const endReason = getEndReason(call, stage);
  const leaveBecauseOf = useEffectEvent((reason: CallEndReason) => {
    leave();
    if (reason === 'failed') toast.error(call.errorText ?? t('通话已结束'), CALL_TOAST_OPTIONS);
    if (reason === 'inactive') toast(t('超过 5 分钟未讲话，通话已自动结束'));
  });
  useEffect(() => {
    if (endReason) leaveBecauseOf(endReason);
  }, [endReason]);

  return leave;
}
