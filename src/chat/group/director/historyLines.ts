import { DEFAULT_MEMORY_COUNT, selectSegmentedHistoryWindow } from '@/ai';
import { extractRoleMentions } from '@/chat/composer/mentions/roleMentions';
import { toText, toWords } from '@/core/app';
import {
  applyKind,
  readContent,
  type ActionOfKind,
  type ForEachKind,
  type LocalMessage,
  type QuotedMessage,
  type StoredAction,
} from '@/model';
import type { GroupContextMessage } from './types';

const withoutBreaks = (text: string): string => text.replace(/[\r\n]+/g, ' ').trim();

const isOwn = ({ role, senderName, contentUnavailable }: QuotedMessage): boolean =>
  (role === 'user' && !contentUnavailable) || senderName === '我';

/** Says in front of a message which one it answers. */
function formatGroupQuotedPrefix(quote?: QuotedMessage | null): string {
  if (!quote) return '';
  const sender = isOwn(quote) ? '自己' : toWords(quote.senderName);
  return `[引用${sender}的訊息：「${withoutBreaks(toWords(quote.previewText))}」]`;
}

function formatGroupTapUserText({
  groupTargetName,
  suffix,
}: Pick<ActionOfKind<'tap'>, 'groupTargetName' | 'suffix'>): string {
  const target = toWords(groupTargetName) || '某位角色';
  return `我拍了拍「${target}」${toText(suffix)}`;
}

function formatGroupStickerUserText({
  name,
  quotedMessage,
}: Pick<ActionOfKind<'sticker'>, 'name' | 'quotedMessage'>): string {
  const title = withoutBreaks(toWords(name));
  return `${formatGroupQuotedPrefix(quotedMessage)}我傳了一張貼圖${title && `「${title}」`}`;
}

const toSaid = (action: StoredAction): string => {
  const said = toWords((action as { content?: unknown }).content);
  return said && formatGroupQuotedPrefix(action.quotedMessage) + said;
};

const toMedia = (kind: string, { quotedMessage }: StoredAction, completion: unknown): string =>
  `${formatGroupQuotedPrefix(quotedMessage)}${kind} ${toWords(completion)}`.trim();

const nothing = () => '';

/** What each kind of message says to the director. */
const BODIES: ForEachKind<string> = {
  text: toSaid,
  voice_message: toSaid,
  tap: formatGroupTapUserText,
  sticker: formatGroupStickerUserText,
  user_image: (action) => toMedia('[圖片]', action, action.completion),
  user_voice: (action) => toMedia('[語音]', action, action.completion),
  transfer: nothing,
  red_packet: nothing,
  gift: nothing,
  call_record: nothing,
  pat_user: nothing,
  recalled_message: nothing,
  group_hint: nothing,
};

/** What a message says, without who says it. */
export const toGroupWords = (action: StoredAction): string =>
  applyKind(BODIES, action) ?? toSaid(action);

function toMentionHint(action: StoredAction, names: readonly string[]): string {
  const mentioned =
    action.type === 'text' ? extractRoleMentions(toWords(action.content), names) : [];
  return mentioned.length > 0 ? `[@${mentioned.join('、')}] ` : '';
}

/** A stored message as the director reads it; nothing when it says nothing. */
export function toGroupDirectorContextMessage(
  { role, content }: Pick<LocalMessage, 'role' | 'content'>,
  names: readonly string[] = [],
): GroupContextMessage | null {
  if (role === 'system') return null;
  const action = readContent(content);
  const body = toGroupWords(action);
  if (!body) return null;
  if (role === 'user') {
    return { role, content: `使用者：${toMentionHint(action, names)}${body}` };
  }
  // Bare words name nobody.
  const isBare = action.type === 'text' && action.content === content;
  const sender = toWords(action.groupSenderName) || '角色';
  return { role, content: isBare ? body : `${sender}：${body}` };
}

/** The newest messages of a group as the director reads them, from the oldest on. */
export const buildGroupDirectorContext = (
  messages: LocalMessage[],
  memoryCount = DEFAULT_MEMORY_COUNT,
  names: readonly string[] = [],
): GroupContextMessage[] =>
  selectSegmentedHistoryWindow(messages, memoryCount).flatMap(
    (message) => toGroupDirectorContextMessage(message, names) ?? [],
  );
