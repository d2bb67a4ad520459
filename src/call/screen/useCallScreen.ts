import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import { useEffect } from 'react';
import { useProfile } from '@/core/profile';
import { configAtom, momentsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { useTrtcCall, type VoiceCall } from '../run';
import { AiDialogueState } from '../session';
import type { CallStage } from './callProgress';
import { useEndCallAndCloseScreen } from './useEndCallAndCloseScreen';
import { useCallProgress } from './useCallProgress';
import { useCallTimer } from './useCallTimer';
import { useNetworkWarning } from './useNetworkWarning';
import { useScreenOffWhilePhoneAtEar } from './useScreenOffWhilePhoneAtEar';

function getCallScreenStatus(call: VoiceCall, stage: CallStage) {
  // `call.phase` is the state of the connection, and `stage` is the step that the screen has
  // reached, such as checking the call minutes. Only `call.phase` always changes when the call
  // ends.
  const hasEnded = ['ending', 'ended', 'error'].includes(call.phase);
  const isJoined = call.phase === 'joined';
  const isReplying =
    call.aiState === AiDialogueState.Speaking || call.aiState === AiDialogueState.Thinking;
  return {
    /** Whether the call is starting or running. */
    isCalling: (stage === 'checking' || stage === 'calling') && !hasEnded,
    /** Whether the user and the role can talk to each other. */
    isConnected: isJoined && call.remoteUserId !== undefined,
    canInterrupt: isJoined && isReplying && call.connectionLostAt === undefined,
    /** Whether the call starts only after the user has pressed a button. */
    mustAskUser: stage === 'waitingForPress' || stage === 'microphoneRefused',
  };
}

/**
 * Runs the call of a screen, from the check of the call minutes to the end. The call begins when
 * the screen opens, and ends when the screen closes.
 */
export function useCallScreen(contact: Contact) {
  const progress = useCallProgress();
  const call = useRoleCall(contact, progress.stage === 'calling');
  const { seconds, timerText } = useCallTimer(call.connectedAt, call.connectionLostAt);
  const leave = useEndCallAndCloseScreen({ contact, call, seconds, progress });
  const flags = getCallScreenStatus(call, progress.stage);
  useKeepAwake();
  useScreenOffWhilePhoneAtEar(flags.isCalling && !call.isSpeakerOn);
  useNetworkWarning();
  return { call, progress, flags, timerText, leave };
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
