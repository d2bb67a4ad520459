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
