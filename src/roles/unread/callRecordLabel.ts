import type { TFunction } from 'i18next';
import type { EndedCallMessageContent } from '@/model';

/**
 * Returns a text about a voice call, such as "Duration 01:20". Without the translation function
 * `t`, the text is in Traditional Chinese.
 */
export function getCallRecordLabel(
  { status, durationText }: Pick<EndedCallMessageContent, 'status' | 'durationText'>,
  t?: TFunction,
): string {
  if (status !== 'connected') return t ? t('已取消') : '已取消';
  return t ? t('通话时长 {{duration}}', { duration: durationText }) : `通話時長 ${durationText}`;
}
