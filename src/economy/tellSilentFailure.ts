import { getServerWords, isUnanswered, SERVER_TROUBLE, tellOnce } from '@/core/api';
import { i18n } from '@/core/i18n';

/** Says that a request has failed, unless the API client has shown what the server said. */
export function tellSilentFailure(error: unknown): void {
  const silence = isUnanswered(error) ? '网络连接失败，请检查网络后重试' : SERVER_TROUBLE;
  const words = getServerWords(error) ?? silence;
  tellOnce(error, i18n.t(words, { defaultValue: words }));
}
