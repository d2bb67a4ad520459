import type { TFunction } from 'i18next';
import type { VoiceCall } from '../run';
import { getAiStateLabel } from '../session';
import type { CallStage } from './callProgress';
import { MICROPHONE_PERMISSION_REASON } from './useCallProgress';

/**
 * Returns the text that the screen shows while the call is not connected, such as "Connecting" or
 * an error.
 */
export function getCallStatusText(
  stage: CallStage,
  { phase, statusText, errorText, aiState }: VoiceCall,
  t: TFunction,
): string | undefined {
  if (stage === 'microphoneRefused') return t(MICROPHONE_PERMISSION_REASON);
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
