/** A failure of a reply, as the chat shows it. */
export interface ReplyFailure {
  message: string;
  /** Whether the content review has refused the role's persona, which the user can change. */
  isPersonaRefused?: boolean;
  /** Whether the reply was to replace an earlier one, which is still there. */
  isRetry?: boolean;
}

export const EMPTY_REPLY = 'AI 回复出错';
export const UNREADABLE_REPLY = 'AI 回复格式错误';
