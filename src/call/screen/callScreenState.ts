import type { TFunction } from 'i18next';
import type { VoiceCall } from '../run';
import { getAiStateLabel } from '../session';
import type { CallProgress } from './callProgress';

/** The state of the call as the screen shows it. Different causes can lead to the same state. */
export type CallScreenState =
  /** The call starts only after the user has pressed a button. */
  | 'waitingForUser'
  | 'ringing'
  /** The role has left the room, and may return. */
  | 'waitingForRole'
  /** The user and the role can talk to each other. */
  | 'connected'
  /** The call has ended or paused, or cannot start without more call minutes. */
  | 'stopped';

export function getCallScreenState(
  { stage }: CallProgress,
  { phase, connectedAt, remoteUserId }: VoiceCall,
): CallScreenState {
  if (stage === 'waitingForPress' || stage === 'microphoneRefused') return 'waitingForUser';
  const isCalling = stage === 'checking' || stage === 'calling';
  // Check the phase, too, because the stage stays "calling" if the user or an error ends the call.
  const hasEnded = phase === 'ending' || phase === 'ended' || phase === 'error';
  if (!isCalling || hasEnded) return 'stopped';
  if (phase === 'joined' && remoteUserId !== undefined) return 'connected';
  return connectedAt === undefined ? 'ringing' : 'waitingForRole';
}

/**
 * Returns the text that the screen shows while the call is not connected, such as "Connecting" or
 * an error.
 */
export function getCallStatusText(
  { stage }: CallProgress,
  { phase, statusText, errorText, aiState }: VoiceCall,
  t: TFunction,
): string | undefined {
  if (stage === 'microphoneRefused') {
    return t('ombrin 需要访问你的麦克风，以便正常使用语音通话功能');
  }
  if (stage === 'checking' || stage === 'waitingForPress') return undefined;
  switch (phase) {
    case 'idle':
      return statusText || t('准备通话...');
    case 'connecting':
      return statusText || t('接听中');
    case 'joined':
      return getAiStateLabel(aiState, t) ?? t('等待对方接受邀请...');
    case 'ending':
      return t('正在挂断...');
    case 'ended':
      return t('通话结束');
    case 'error':
      return errorText || t('连接异常');
  }
}
