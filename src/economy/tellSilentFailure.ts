import { getServerWords, isUnanswered, SERVER_TROUBLE } from '@/core/api';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';

/** Says that a request has failed, unless the API client has shown what the server said. */
export function tellSilentFailure(error: unknown): void {
  if (getServerWords(error)) return;
  toast.error(i18n.t(isUnanswered(error) ? '网络连接失败，请检查网络后重试' : SERVER_TROUBLE));
}
