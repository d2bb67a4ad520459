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
 * Whether the device has a newer version than the server: an edit that was not uploaded (`version`
 * is above 1), or a message that may not be uploaded yet (status "local").
 */
export const hasMessageEditToUpload = ({ syncStatus, version }: LocalMessage): boolean =>
  syncStatus === 'local' || (syncStatus !== 'synced' && (version ?? 1) > 1);

/**
 * Whether a role has recalled the message on this device, but the server may not know about the
 * recall yet.
 */
export const hasMessageRecallToUpload = (localMessage: LocalMessage): boolean =>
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
 * Whether the device has converted the server's text into a voice message, but has not uploaded the
 * audio yet. The device's copy is then more complete than the server's.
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

/** Compares values independently of the order of their fields. */
function isSameJson(a: unknown, b: unknown): boolean {
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return a === b;
  const [fieldsA, fieldsB] = [a, b] as Record<string, unknown>[];
  const names = new Set([...Object.keys(fieldsA!), ...Object.keys(fieldsB!)]);
  return [...names].every((name) => isSameJson(fieldsA![name], fieldsB![name]));
}

/**
 * Adds the fields that only this device stores to `content`, which comes from the server.
 * `localMessage` is the same message on this device.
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
