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

/** A note that the group chat writes for its members. It stays on the device. */
export interface GroupHintAction {
  type: 'group_hint';
  /** A translation key and its values. */
  key: string;
  params?: { names: string[] };
}

/** What a group's message says beside its words. It stays on the device. */
export type GroupFields = {
  /** The member who sent a role's message, with its name and picture at that time. */
  groupSenderId?: string;
  groupSenderName?: string;
  groupSenderAvatar?: string;
  /** The member whom the user tapped. */
  groupTargetId?: string;
  groupTargetName?: string;
  groupTargetAvatar?: string;
};

/** What a stored message can say, with what the chat keeps beside it on the device. */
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
 * What a message's content says. Whatever is no action object is the bare text of a text message:
 * a user who types "42", "null" or "[1]" means just that. The fields are not checked.
 */
export function readContent(content: string): StoredAction {
  // A failed parse takes much longer than a look, and lists read many plain words.
  if (!/^\s*\{/.test(content)) return { type: 'text', content };
  try {
    const parsed: unknown = JSON.parse(content);
    if (isAction(parsed)) return parsed;
  } catch {
    // Words may begin like JSON too.
  }
  return { type: 'text', content };
}

const isAction = (value: unknown): value is StoredAction =>
  typeof value === 'object' &&
  value !== null &&
  typeof (value as { type?: unknown }).type === 'string';
