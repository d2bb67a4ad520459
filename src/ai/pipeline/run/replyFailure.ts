import { readFailure, SERVER_TROUBLE } from '@/core/api';
import { i18n } from '@/core/i18n';
import { isAuditRejectError } from '../../jobs/jobErrors';

/** What the user reads about a reply that failed. */
export interface ReplyFailure {
  message: string;
  /** The role's persona is to blame, and the user can change it. */
  isPersonaRefused?: boolean;
  /** The reply was to take the place of an earlier one. */
  isRetry?: boolean;
}

export const EMPTY_REPLY = 'AI 回复出错';
export const UNREADABLE_REPLY = 'AI 回复格式错误';

const PLAIN_WORDS: [pattern: RegExp, key: string][] = [
  [/^Network Error$|^timeout of \d+ms exceeded$/, '网络连接失败，请检查网络后重试'],
  // What stands between the app and the server refuses without a reason.
  [/^Request failed with status code \d+$/, SERVER_TROUBLE],
  [/^BotSettingVersionConflict$/, '该角色已由创作者更新'],
  [/^(Unauthorized|RefreshTokenInvalid|No refresh token available)$/, '登录已失效，请重新登录'],
];

/** A fault of the app itself, which says nothing to the user. */
export const isDefect = (error: Error): boolean =>
  error instanceof TypeError || error instanceof ReferenceError || error instanceof RangeError;

/** The failure of a request or a job in the user's language. */
export function describeFailure(error: Error): string {
  const words = readFailure(error).toast ?? error.message;
  if (isDefect(error)) return i18n.t('系统未知错误');
  if (isAuditRejectError(error)) return i18n.t('内容未通过审核，请修改后重试');
  const known = PLAIN_WORDS.find(([pattern]) => pattern.test(words));
  return words && i18n.t(known?.[1] ?? words);
}
