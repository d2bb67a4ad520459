import type { QuotedMessage } from '../message';
import type {
  CallRecordAction,
  GiftMessageAction,
  PatUserAction,
  RedPacketAction,
  RolePatAction,
  StickerAction,
  TextAction,
  TransferAction,
  UserImageAction,
  UserVoiceAction,
  VoiceMessageAction,
} from './actions';
import type { RecalledMessageAction } from './recalled';

/** A notice in a group chat, for example that a role has joined. Never uploaded. */
export interface GroupHintAction {
  type: 'group_hint';
  /** The translation key of the notice. `params` fills the placeholders of the text. */
  key: string;
  params?: { names: string[] };
}

/** Fields that a message has only in a group. Never uploaded. */
export type GroupFields = {
  /** The role that sent the message, with its name and avatar at that time. */
  groupSenderId?: string;
  groupSenderName?: string;
  groupSenderAvatar?: string;
  /** The role that the user nudged, with its name and avatar at that time. */
  groupTargetId?: string;
  groupTargetName?: string;
  groupTargetAvatar?: string;
};

/** The content of a stored message, including the fields that exist only on the device. */
export type StoredAction = (
  | TextAction
  | StickerAction
  | VoiceMessageAction
  | UserImageAction
  | UserVoiceAction
  | TransferAction
  | RedPacketAction
  | GiftMessageAction
  | CallRecordAction
  | PatUserAction
  | RolePatAction
  | RecalledMessageAction
  | GroupHintAction
) &
  GroupFields & { quotedMessage?: QuotedMessage };

/**
 * Parses the content of a stored message. Returns a text message unless the content is the JSON
 * text of an action. Other valid JSON, such as "42" or "[1]", is text that a user has typed. Does
 * not validate the fields of the action.
 */
export function parseMessageContent(content: string): StoredAction {
  // Do not try to parse plain text, which most messages contain: a failed parse is slow, and lists
  // read many messages.
  if (!/^\s*\{/.test(content)) return { type: 'text', content };
  try {
    const parsed: unknown = JSON.parse(content);
    if (isStoredAction(parsed)) return parsed;
  } catch {
    // The content is no JSON, but a plain text that begins with a brace.
  }
  return { type: 'text', content };
}

const isStoredAction = (value: unknown): value is StoredAction =>
  typeof value === 'object' &&
  value !== null &&
  typeof (value as { type?: unknown }).type === 'string';
