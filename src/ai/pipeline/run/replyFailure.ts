/** A failed reply, as the chat shows it. */
export interface ReplyFailure {
  message: string;
  /** Whether moderation has refused the role's persona. If so, the user can change the persona. */
  isPersonaRefused?: boolean;
  /**
   * Whether the user had requested another version of an existing reply. The old reply then stays
   * in the chat.
   */
  isRetry?: boolean;
}

export const EMPTY_REPLY_ERROR_TEXT = 'AI 回复出错';
export const UNREADABLE_REPLY_ERROR_TEXT = 'AI 回复格式错误';
