import {
  getGroupMessageFields,
  parseMessageContent,
  type LocalMessage,
  type ServerMessageContent,
} from '@/model';
import { toServerContent } from './messageConversion';
import { getRoleRecalledSyncPayload } from './roleRecall';

/*
 * Compares server messages with the copies on this device. The server stores fewer fields, and may
 * lack an edit that is not uploaded yet. When the device stores a server message, it must keep
 * these fields and edits.
 */

/**
 * The content fields that the server does not store, by type of content. The fields that messages
 * have only in groups are not listed here (see `getGroupMessageFields`).
 */
const DEVICE_ONLY_FIELDS: Record<string, string[]> = {
  gift: ['name', 'quantity', 'price', 'coOwnerName', 'replyToGiftId'],
  user_voice: ['url'],
  voice_message: ['url'],
};

/**
 * Whether this device has an edit that the server may lack. Each edit increases `version`, which
 * starts at 1. Messages with the status "local" also count, because they have not been uploaded.
 */
export const hasUnsentEdit = ({ syncStatus, version }: LocalMessage): boolean =>
  syncStatus === 'local' || (syncStatus !== 'synced' && (version ?? 1) > 1);

/** Whether a role has recalled the message and the server may not have the recall yet. */
export const hasUnsentRecall = (localMessage: LocalMessage): boolean =>
  localMessage.syncStatus !== 'synced' && getRoleRecalledSyncPayload(localMessage) !== null;

/**
 * Whether `content`, which comes from the server, equals the content of the device's copy. Converts
 * the copy to the server's format before the comparison.
 */
export function hasSameContent(content: ServerMessageContent, localMessage: LocalMessage): boolean {
  try {
    return isSameJson(toServerContent(localMessage), content);
  } catch {
    return false;
  }
}

/**
 * Whether the message is a voice message on this device but still a text on the server, because the
 * audio is not uploaded yet. The content on this device is then the newer one.
 */
export function isTextConvertedToVoice(
  content: ServerMessageContent,
  localMessage: LocalMessage,
): boolean {
  const copyContent = parseMessageContent(localMessage.content);
  return (
    copyContent.type === 'voice_message' &&
    !copyContent.remoteUrl &&
    content.type === 'text' &&
    content.content === copyContent.content
  );
}

/** Whether two values have the same content. The order of their fields does not matter. */
function isSameJson(a: unknown, b: unknown): boolean {
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return a === b;
  const [fieldsA, fieldsB] = [a, b] as Record<string, unknown>[];
  const names = new Set([...Object.keys(fieldsA!), ...Object.keys(fieldsB!)]);
  return [...names].every((name) => isSameJson(fieldsA![name], fieldsB![name]));
}

/**
 * Returns `content`, which comes from the server, together with the fields that the server does not
 * store. Takes these fields from `localMessage`, the copy of the message on this device.
 */
export function addDeviceOnlyFields(
  content: object,
  localMessage: LocalMessage | undefined,
): object {
  if (!localMessage) return content;
  const { type } = content as { type: string };
  const copyContent: Record<string, unknown> = { ...parseMessageContent(localMessage.content) };
  const names = copyContent.type === type ? (DEVICE_ONLY_FIELDS[type] ?? []) : [];
  const deviceFields = names
    .filter((name) => copyContent[name] != null)
    .map((name) => [name, copyContent[name]]);
  return {
    ...content,
    ...getGroupMessageFields(localMessage.content),
    ...Object.fromEntries(deviceFields),
  };
}
