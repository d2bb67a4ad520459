import type { QuotedMessage } from '../message';
import type {
  EndedCallMessageContent,
  GiftMessageContent,
  NudgeMessageContent,
  NudgeMisnamedByAi,
  RedPacketMessageContent,
  RoleVoiceMessageContent,
  StickerMessageContent,
  TextMessageContent,
  TransferMessageContent,
  UserImageMessageContent,
  UserVoiceMessageContent,
} from './actions';
import type { RecalledMessage } from './recalled';

/** A notice in a group chat, for example that a role has joined. Never uploaded. */
export interface GroupChatNotice {
  type: 'group_hint';
  /** The translation key of the notice. `params` fills the placeholders of the text. */
  key: string;
  params?: { names: string[] };
}

/** Fields that a message has only in a group. Never uploaded. */
export type GroupMessageFields = {
  /**
   * The role that sent the message. The name and the avatar are copies from that time, because the
   * role may change later.
   */
  groupSenderId?: string;
  groupSenderName?: string;
  groupSenderAvatar?: string;
  /** The role that the user nudged, with its name and avatar at that time. */
  groupTargetId?: string;
  groupTargetName?: string;
  groupTargetAvatar?: string;
};

/** The content of a stored message, including the fields that exist only on the device. */
export type ParsedMessageContent = (
  | TextMessageContent
  | StickerMessageContent
  | RoleVoiceMessageContent
  | UserImageMessageContent
  | UserVoiceMessageContent
  | TransferMessageContent
  | RedPacketMessageContent
  | GiftMessageContent
  | EndedCallMessageContent
  | NudgeMessageContent
  | NudgeMisnamedByAi
  | RecalledMessage
  | GroupChatNotice
) &
  GroupMessageFields & { quotedMessage?: QuotedMessage };

/**
 * Parses the content of a stored message, which is either an action as JSON or plain text. Plain
 * text can look like JSON, such as "42" or "[1]". Does not validate the fields of the action.
 */
export function parseMessageContent(content: string): ParsedMessageContent {
  // Do not try to parse plain text, which most messages contain: a failed parse is slow, and lists
  // read many messages.
  if (!/^\s*\{/.test(content)) return { type: 'text', content };
  try {
    const parsed: unknown = JSON.parse(content);
    if (isParsedMessageContent(parsed)) return parsed;
  } catch {
    // The content is not JSON, but plain text that begins with a brace.
  }
  return { type: 'text', content };
}

const isParsedMessageContent = (value: unknown): value is ParsedMessageContent =>
  typeof value === 'object' &&
  value !== null &&
  typeof (value as { type?: unknown }).type === 'string';
