import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import { useEffect } from 'react';
import { useProfile } from '@/core/profile';
import { configAtom, momentsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { useTrtcCall, type VoiceCall } from '../run';
import type { CallStage } from './callProgress';
import { useEndCallAndCloseScreen } from './useEndCallAndCloseScreen';
import { useCallProgress } from './useCallProgress';
import { useCallTimer } from './useCallTimer';
import { useNetworkWarning } from './useNetworkWarning';
import { useScreenOffWhilePhoneAtEar } from './useScreenOffWhilePhoneAtEar';

type CallScreenState =
  /** The call starts only after the user has pressed a button. */
  | 'waitingForUser'
  /** The call is starting, or the role has left the room and may return. */
  | 'connecting'
  /** The user and the role can talk to each other. */
  | 'connected'
  /** The call has ended or paused, or cannot start without more call minutes. */
  | 'stopped';

/**
 * Combines the step that the screen has reached (`stage`) with the state of the connection
 * (`phase`). When a call ends, `phase` always changes, but `stage` may stay "calling".
 */
function getCallScreenState({ phase, remoteUserId }: VoiceCall, stage: CallStage): CallScreenState {
  if (stage === 'waitingForPress' || stage === 'microphoneRefused') return 'waitingForUser';
  if (stage !== 'checking' && stage !== 'calling') return 'stopped';
  switch (phase) {
    case 'idle':
    case 'connecting':
      return 'connecting';
    case 'joined':
      return remoteUserId === undefined ? 'connecting' : 'connected';
    case 'ending':
    case 'ended':
    case 'error':
      return 'stopped';
  }
}

/**
 * Starts a voice call when the screen opens, and ends the call when the screen closes. The user may
 * first have to allow the microphone, buy call minutes or press the call button.
 */
export function useCallScreen(contact: Contact) {
  const { progress, actions } = useCallProgress();
  const call = useRoleCall(contact, progress.stage === 'calling');
  const { seconds, timerText } = useCallTimer(call.connectedAt, call.connectionLostAt);
  const leave = useEndCallAndCloseScreen({
    contact,
    call,
    seconds,
    progress,
    pauseAtTimeLimit: actions.pauseAtTimeLimit,
  });
  const screenState = getCallScreenState(call, progress.stage);
  const isCalling = screenState === 'connecting' || screenState === 'connected';
  useKeepAwake();
  useScreenOffWhilePhoneAtEar(isCalling && !call.isSpeakerOn);
  useNetworkWarning();
  return { call, progress, actions, screenState, timerText, leave };
}

function useRoleCall(contact: Contact, canBegin: boolean): VoiceCall {
  const { profile } = useProfile();
  const moments = useAtomValue(momentsAtom);
  const config = useAtomValue(configAtom);
  const botId = contact.serverId || contact.id;
  return useTrtcCall({ botId, autoJoin: canBegin, contact, profile, moments, config });
}

const KEEP_AWAKE_TAG = 'call';

/** Keeps the phone's screen on during the call. */
function useKeepAwake(): void {
  useEffect(() => {
    // Browsers refuse to keep the screen on in hidden tabs. This does not affect the call, so
    // ignore the failure.
    const ignoreFailure = () => undefined;
    activateKeepAwakeAsync(KEEP_AWAKE_TAG).catch(ignoreFailure);
    return () => {
      deactivateKeepAwake(KEEP_AWAKE_TAG).catch(ignoreFailure);
    };
  }, []);
}
