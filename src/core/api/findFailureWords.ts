import { AxiosError } from 'axios';
import { findRequest, getServerWords, isAnswer, isUnanswered, readFailure } from './failures';
import { isSignInPath, isStorageUpload } from './paths';

/** What a lost line and a dead server look like from here. */
const TIME_IS_UP: (string | undefined)[] = [AxiosError.ECONNABORTED, AxiosError.ETIMEDOUT];

/** A sign-in and the storage refuse what they were shown, and not the session. */
function isSessionRefused(failure: unknown): boolean {
  const url = findRequest(failure)?.config?.url;
  return readFailure(failure).status === 401 && !isSignInPath(url) && !isStorageUpload(url);
}

const isBalanceUsedUp = (failure: unknown): boolean =>
  readFailure(failure).status === 402 || isAnswer(failure, 1200, 'InsufficientBalance');

const isRoleOutdated = (failure: unknown): boolean =>
  isAnswer(failure, 1213, 'BotSettingVersionConflict');

/** Refusals whose own words are for the app. */
const REFUSALS: [isMeant: (failure: unknown) => boolean, words: string][] = [
  [isSessionRefused, '登录已失效，请重新登录'],
  [isBalanceUsedUp, 'Pirra余额不足'],
  [isRoleOutdated, '该角色已由创作者更新'],
];

/**
 * What the user reads about a failed request, as a key for translation: chosen by its status and its
 * codes, whatever a library says of it. Nothing when only the caller knows what has failed.
 */
export function findFailureWords(failure: unknown): string | undefined {
  if (isUnanswered(failure)) {
    return TIME_IS_UP.includes(findRequest(failure)?.code)
      ? '服务器没有响应，请稍后再试'
      : '网络连接失败，请检查网络后重试';
  }
  return REFUSALS.find(([isMeant]) => isMeant(failure))?.[1] ?? getServerWords(failure);
}
