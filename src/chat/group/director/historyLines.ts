import { DEFAULT_MEMORY_COUNT, selectSegmentedHistoryWindow } from '@/ai';
import { extractRoleMentions } from '@/chat/composer/mentions/roleMentions';
import { getStringOrEmpty, getTrimmedStringOrEmpty } from '@/core/app';
import {
  callHandlerForMessageKind,
  parseMessageContent,
  type LocalMessage,
  type MessageContentOfKind,
  type MessageKindHandlers,
  type ParsedMessageContent,
  type QuotedMessage,
} from '@/model';
import type { GroupContextMessage } from './types';

const removeLineBreaks = (text: string): string => text.replace(/[\r\n]+/g, ' ').trim();

const isFromUser = ({ role, senderName, contentUnavailable }: QuotedMessage): boolean =>
  (role === 'user' && !contentUnavailable) || senderName === '我';

/** Returns a prefix with the sender and the text of a quoted message. */
function formatGroupQuotedPrefix(quote?: QuotedMessage | null): string {
  if (!quote) return '';
  const sender = isFromUser(quote) ? '自己' : getTrimmedStringOrEmpty(quote.senderName);
  return `[引用${sender}的訊息：「${removeLineBreaks(getTrimmedStringOrEmpty(quote.previewText))}」]`;
}

/**
 * Describes the user's nudge for the AI, in Chinese: "I nudged" and the member's name. Stored
 * messages call a nudge "tap".
 */
function formatGroupTapUserText({
  groupTargetName,
  suffix,
}: Pick<MessageContentOfKind<'tap'>, 'groupTargetName' | 'suffix'>): string {
  const target = getTrimmedStringOrEmpty(groupTargetName) || '某位角色';
  return `我拍了拍「${target}」${getStringOrEmpty(suffix)}`;
}

/** Returns the Chinese text for "I sent a sticker", with the name of the sticker. */
function formatGroupStickerUserText({
  name,
  quotedMessage,
}: Pick<MessageContentOfKind<'sticker'>, 'name' | 'quotedMessage'>): string {
  const title = removeLineBreaks(getTrimmedStringOrEmpty(name));
  return `${formatGroupQuotedPrefix(quotedMessage)}我傳了一張貼圖${title && `「${title}」`}`;
}

const formatTextMessageForPrompt = (action: ParsedMessageContent): string => {
  const text = getTrimmedStringOrEmpty((action as { content?: unknown }).content);
  return text && formatGroupQuotedPrefix(action.quotedMessage) + text;
};

const formatMediaMessageForPrompt = (
  kind: string,
  { quotedMessage }: ParsedMessageContent,
  completion: unknown,
): string =>
  `${formatGroupQuotedPrefix(quotedMessage)}${kind} ${getTrimmedStringOrEmpty(completion)}`.trim();

const returnEmptyText = () => '';

const MESSAGE_FORMATTERS: MessageKindHandlers<string> = {
  text: formatTextMessageForPrompt,
  voice_message: formatTextMessageForPrompt,
  tap: formatGroupTapUserText,
  sticker: formatGroupStickerUserText,
  user_image: (action) => formatMediaMessageForPrompt('[圖片]', action, action.completion),
  user_voice: (action) => formatMediaMessageForPrompt('[語音]', action, action.completion),
  transfer: returnEmptyText,
  red_packet: returnEmptyText,
  gift: returnEmptyText,
  call_record: returnEmptyText,
  pat_user: returnEmptyText,
  recalled_message: returnEmptyText,
  group_hint: returnEmptyText,
};

/** Returns the text of a message, without its sender. */
export const getMessageTextForPrompt = (action: ParsedMessageContent): string =>
  callHandlerForMessageKind(MESSAGE_FORMATTERS, action) ?? formatTextMessageForPrompt(action);

function formatMentions(action: ParsedMessageContent, names: readonly string[]): string {
  const mentioned =
    action.type === 'text'
      ? extractRoleMentions(getTrimmedStringOrEmpty(action.content), names)
      : [];
  return mentioned.length > 0 ? `[@${mentioned.join('、')}] ` : '';
}

/** Converts a stored message to a line for the model. Returns null if the message has no text. */
export function toGroupDirectorContextMessage(
  { role, content }: Pick<LocalMessage, 'role' | 'content'>,
  names: readonly string[] = [],
): GroupContextMessage | null {
  if (role === 'system') return null;
  const action = parseMessageContent(content);
  const body = getMessageTextForPrompt(action);
  if (!body) return null;
  if (role === 'user') {
    return { role, content: `使用者：${formatMentions(action, names)}${body}` };
  }
  // Some old messages are plain text instead of JSON. They do not name their sender, so add no name
  // to the text.
  const isPlainText = action.type === 'text' && action.content === content;
  const sender = getTrimmedStringOrEmpty(action.groupSenderName) || '角色';
  return { role, content: isPlainText ? body : `${sender}：${body}` };
}

/** Converts the newest messages of a group to lines for the model, oldest first. */
export const buildGroupDirectorContext = (
  messages: LocalMessage[],
  memoryCount = DEFAULT_MEMORY_COUNT,
  names: readonly string[] = [],
): GroupContextMessage[] =>
  selectSegmentedHistoryWindow(messages, memoryCount).flatMap(
    (message) => toGroupDirectorContextMessage(message, names) ?? [],
  );
