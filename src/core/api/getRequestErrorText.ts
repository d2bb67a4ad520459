import { AxiosError } from 'axios';
import {
  findFailedRequest,
  getServerError,
  getServerErrorText,
  hasErrorCode,
  isNetworkError,
} from './failures';
import { isSignInPath, isStorageUploadUrl } from './paths';

const TIMEOUT_CODES: (string | undefined)[] = [AxiosError.ECONNABORTED, AxiosError.ETIMEDOUT];

/**
 * Whether a request failed because the session has expired. Excludes sign-ins and the file storage,
 * for which a 401 response has other reasons.
 */
function isSessionExpired(failure: unknown): boolean {
  const url = findFailedRequest(failure)?.config?.url;
  return getServerError(failure).status === 401 && !isSignInPath(url) && !isStorageUploadUrl(url);
}

const isLowBalanceError = (failure: unknown): boolean =>
  getServerError(failure).status === 402 || hasErrorCode(failure, 1200, 'InsufficientBalance');

const isRoleVersionConflict = (failure: unknown): boolean =>
  hasErrorCode(failure, 1213, 'BotSettingVersionConflict');

/**
 * Returns the text to show to the user, or its translation key. If the result is undefined, the
 * caller must show its own text.
 */
export function getRequestErrorText(failure: unknown): string | undefined {
  if (isNetworkError(failure)) {
    return TIMEOUT_CODES.includes(findFailedRequest(failure)?.code)
      ? '服务器没有响应，请稍后再试'
      : '网络连接失败，请检查网络后重试';
  }
  if (isSessionExpired(failure)) return '登录已失效，请重新登录';
  if (isLowBalanceError(failure)) return 'Pirra余额不足';
  if (isRoleVersionConflict(failure)) return '该角色已由创作者更新';
  return getServerErrorText(failure);
}
