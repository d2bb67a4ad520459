import {
  getServerWords,
  isApiFailure,
  isUnanswered,
  readFailure,
  SERVER_TROUBLE,
} from '@/core/api';
import { i18n } from '@/core/i18n';
import { isAuditRejectError } from './jobErrors';

const NO_CONNECTION = '网络连接失败，请检查网络后重试';

/** What says nothing to the user, in words that do. */
const PLAIN_WORDS: [pattern: RegExp, key: string][] = [
  [/^(Network Error|Request aborted|timeout of \d+ms exceeded)$/, NO_CONNECTION],
  // What stands between the app and the server refuses without a reason.
  [/^Request failed with status code \d+$/, SERVER_TROUBLE],
  [/^InsufficientBalance$/, 'Pirra余额不足'],
  [/^BotSettingVersionConflict$/, '该角色已由创作者更新'],
  [/^(Unauthorized|RefreshTokenInvalid|No refresh token available)$/, '登录已失效，请重新登录'],
];

/** A fault of the app itself, which says nothing to the user. */
export const isDefect = (error: unknown): boolean =>
  error instanceof TypeError || error instanceof ReferenceError || error instanceof RangeError;

/** The words that an error was made with, unless they are for developers. */
function getOwnWords(error: unknown): string | undefined {
  if (!(error instanceof Error) || isDefect(error) || isApiFailure(error)) return undefined;
  // Without a cause it stands for an answer that only names its status, as in "Bad Request".
  return error.cause || !readFailure(error).status ? error.message : undefined;
}

/**
 * What the user reads about a failure, in the user's language. The fallback, a key for translation,
 * is for one that says nothing of itself.
 */
export function getFailureWords(error: unknown, fallback: string): string {
  if (isAuditRejectError(error)) return i18n.t('内容未通过审核，请修改后重试');
  if (isUnanswered(error)) return i18n.t(NO_CONNECTION);
  const words = getServerWords(error) || getOwnWords(error) || fallback;
  const plain = PLAIN_WORDS.find(([pattern]) => pattern.test(words))?.[1] ?? words;
  return i18n.t(plain, { defaultValue: plain });
}
