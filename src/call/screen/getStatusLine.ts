import type { TFunction } from 'i18next';
import type { TrtcCall } from '../run';
import { getAiStateLabel } from '../session';
import { MICROPHONE_REASON, type CallStage } from './useCallStage';

/** Where a call stands that is not connected, or why there is none. */
export function getStatusLine(
  stage: CallStage,
  { phase, statusText, errorText, aiState }: TrtcCall,
  t: TFunction,
): string | undefined {
  if (stage === 'refused') return t(MICROPHONE_REASON);
  if (stage === 'checking' || stage === 'untouched') return undefined;
  return {
    idle: statusText || t('准备通话...'),
    connecting: statusText || t('接听中'),
    joined: getAiStateLabel(aiState, t) ?? t('等待对方接受邀请...'),
    ending: t('正在挂断...'),
    ended: t('通话结束'),
    error: errorText || t('连接异常'),
  }[phase];
}
