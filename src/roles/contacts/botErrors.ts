import { isAnswer } from '@/core/api';

export const BOT_NOT_FOUND_CODE = 1009;
/** The user may not chat with the role at present. */
export const BOT_CHAT_FORBIDDEN_CODE = 1211;
/** The bot that a chat relies on is gone. */
export const BOT_CHAT_NOT_FOUND_CODE = 1212;
/** The role's settings have changed on the server since the app read them. */
export const BOT_VERSION_CONFLICT_CODE = 1213;

export const isBotNotFoundError = (error: unknown): boolean =>
  isAnswer(error, BOT_NOT_FOUND_CODE, 'BotNotFound') ||
  isAnswer(error, BOT_CHAT_NOT_FOUND_CODE, 'BotChatNotFound');

export const isBotChatForbiddenError = (error: unknown): boolean =>
  isAnswer(error, BOT_CHAT_FORBIDDEN_CODE, 'BotChatForbidden');

export const isBotVersionConflictError = (error: unknown): boolean =>
  isAnswer(error, BOT_VERSION_CONFLICT_CODE, 'BotSettingVersionConflict');
