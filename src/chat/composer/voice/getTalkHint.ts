/*
 * Picks the hint to show during a voice recording from its state and the time left, with null for
 * no hint.
 */
import type { TFunction } from 'i18next';
import { MOST_SECONDS, type TalkState } from './HoldToTalk';
import type { VoiceWarningInfo } from './VoiceWarningBox';

const WARNING_SECONDS = 50;

/** What the user should know at this moment, or nothing when nobody talks. */
export function getTalkHint(
  { isRecording, isCancelling, seconds }: TalkState,
  t: TFunction,
): VoiceWarningInfo | null {
  if (!isRecording) return null;
  const count = MOST_SECONDS - seconds;
  // Tested before cancelling, so a cancelling user still sees the countdown from 50 seconds on.
  if (seconds >= WARNING_SECONDS && count > 0) {
    return { msg: t('{{count}}秒后将停止录音', { count }), mode: 'warning' };
  }
  if (isCancelling) return { msg: t('松手取消发送'), mode: 'warning' };
  return count > 0 ? { msg: t('松手发送，上移取消'), mode: 'info' } : null;
}
