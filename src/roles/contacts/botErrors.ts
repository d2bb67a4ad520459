export const BOT_NOT_FOUND_CODE = 1009;
/** The user may not chat with the role at present. */
export const BOT_CHAT_FORBIDDEN_CODE = 1211;
/** The bot that a chat relies on is gone. */
export const BOT_CHAT_NOT_FOUND_CODE = 1212;
/** The role's settings have changed on the server since the app read them. */
export const BOT_VERSION_CONFLICT_CODE = 1213;

type Answer = { code?: unknown; message?: unknown } | null;

interface Failure {
  message?: unknown;
  cause?: Answer;
  response?: { data?: Answer } | null;
}

/** The server's answer may be the error's message, its cause or the body of its response. */
function isAnswered(error: unknown, code: number, message: string): boolean {
  const { message: said, cause, response } = (error ?? {}) as Failure;
  return [{ message: said }, cause, response?.data].some(
    (answer: Answer | undefined) => answer?.code === code || answer?.message === message,
  );
}

export const isBotNotFoundError = (error: unknown): boolean =>
  isAnswered(error, BOT_NOT_FOUND_CODE, 'BotNotFound') ||
  isAnswered(error, BOT_CHAT_NOT_FOUND_CODE, 'BotChatNotFound');

export const isBotChatForbiddenError = (error: unknown): boolean =>
  isAnswered(error, BOT_CHAT_FORBIDDEN_CODE, 'BotChatForbidden');

export const isBotVersionConflictError = (error: unknown): boolean =>
  isAnswered(error, BOT_VERSION_CONFLICT_CODE, 'BotSettingVersionConflict');
