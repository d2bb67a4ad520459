import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { useProfile } from '@/core/profile';
import { configAtom, momentsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { useTrtcCall, type VoiceCall } from '../run';
import { AiDialogueState } from '../session';
import { getCallScreenState, getCallStatusText } from './callScreenState';
import { useCallEnd } from './useCallEnd';
import { useCallProgress } from './useCallProgress';
import { useCallTimer } from './useCallTimer';
import { useNetworkWarning } from './useNetworkWarning';
import { useScreenOffWhilePhoneAtEar } from './useScreenOffWhilePhoneAtEar';

/**
 * Starts a voice call when the screen opens, and ends the call when the screen closes. The user may
 * first have to allow the microphone, buy call minutes or press the call button.
 */
export function useCallScreen(contact: Contact) {
  const { t } = useTranslation();
  const { progress, checkMinutesAfterPause, ...actions } = useCallProgress();
  const call = useRoleCall(contact, progress.stage === 'calling');
  const { seconds, timerText } = useCallTimer(call.connectedAt, call.connectionLostAt);
  const endCall = useCallEnd({ contact, call, seconds, progress, checkMinutesAfterPause });
  const state = getCallScreenState(progress, call);
  const isRunning = state === 'ringing' || state === 'waitingForRole' || state === 'connected';
  useKeepAwake();
  useScreenOffWhilePhoneAtEar(isRunning && !call.isSpeakerOn);
  useNetworkWarning();
  // The duration stays visible while the call is ending.
  const hasTimer =
    call.connectedAt !== undefined && (call.phase === 'joined' || call.phase === 'ending');
  const isReplying =
    call.aiState === AiDialogueState.Speaking || call.aiState === AiDialogueState.Thinking;
  return {
    ...actions,
    call,
    canInterrupt: state === 'connected' && isReplying && call.connectionLostAt === undefined,
    endCall,
    progress,
    state,
    statusText: state === 'connected' ? undefined : getCallStatusText(progress, call, t),
    timerText: hasTimer ? timerText : '',
  };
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
