import { hasErrorCode } from '@/core/api';

export const BOT_NOT_FOUND_CODE = 1009;
/** Error code of the server: the user may not chat with this role for now. */
export const BOT_CHAT_FORBIDDEN_CODE = 1211;
/** Error code of the server: the bot behind a chat was deleted. */
export const BOT_CHAT_NOT_FOUND_CODE = 1212;
/**
 * Error code of the server: the role's settings on the server are newer than the settings in the
 * request.
 */
export const BOT_VERSION_CONFLICT_CODE = 1213;

export const isBotNotFoundError = (error: unknown): boolean =>
  hasErrorCode(error, BOT_NOT_FOUND_CODE, 'BotNotFound') ||
  hasErrorCode(error, BOT_CHAT_NOT_FOUND_CODE, 'BotChatNotFound');

export const isBotChatForbiddenError = (error: unknown): boolean =>
  hasErrorCode(error, BOT_CHAT_FORBIDDEN_CODE, 'BotChatForbidden');

export const isBotVersionConflictError = (error: unknown): boolean =>
  hasErrorCode(error, BOT_VERSION_CONFLICT_CODE, 'BotSettingVersionConflict');
