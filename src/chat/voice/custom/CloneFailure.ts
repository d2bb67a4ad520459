import { getServerWords, isUnanswered } from '@/core/api';
import { i18n } from '@/core/i18n';

/** Why no voice was made, in words for the user. */
export class CloneFailure extends Error {}

/** Requests fail in words for developers, unless the server had some for the user. */
export function describeFailure(failure: unknown): string {
  if (failure instanceof CloneFailure) return failure.message;
  if (isUnanswered(failure)) return i18n.t('网络连接失败，请检查网络设置');
  const words = getServerWords(failure) ?? '上传音频文件失败';
  return i18n.t(words, { defaultValue: words });
}
