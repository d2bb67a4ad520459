import { getGroupFields, readContent, type LocalMessage, type ServerMessageContent } from '@/model';
import { toServerContent } from './conversion';
import { getRoleRecalledSyncPayload } from './roleRecall';

/*
 * The server keeps less of a message than the device does, and an edit may not have reached it
 * yet. Its copy must not take away what only the device has.
 */

/** Beside the fields that any message of a group has. */
const KEPT_ON_DEVICE: Record<string, string[]> = {
  gift: ['name', 'quantity', 'price', 'coOwnerName', 'replyToGiftId'],
  user_voice: ['url'],
  voice_message: ['url'],
};

/**
 * The user changed the message, and the server has not taken the change. Without a change the
 * message has just arrived there, although the device was not told.
 */
export const isUnsent = ({ syncStatus, version }: LocalMessage): boolean =>
  syncStatus === 'local' || (syncStatus !== 'synced' && (version ?? 1) > 1);

/** The server gets what a role took back as it was said, and is told of the recall after that. */
export const isUntoldRecall = (copy: LocalMessage): boolean =>
  copy.syncStatus !== 'synced' && getRoleRecalledSyncPayload(copy) !== null;

/** Whether the server's content is what it got of the device's copy. */
export function isSentCopy(content: ServerMessageContent, copy: LocalMessage): boolean {
  try {
    return isSameJson(toServerContent(copy), content);
  } catch {
    return false;
  }
}

/** Words that the device has made a voice. The server hears of it once there is a sound. */
export function isVoiceToBe(content: ServerMessageContent, copy: LocalMessage): boolean {
  const own = readContent(copy.content);
  return (
    own.type === 'voice_message' &&
    !own.remoteUrl &&
    content.type === 'text' &&
    content.content === own.content
  );
}

/** The server may keep the fields in an order of its own. */
function isSameJson(a: unknown, b: unknown): boolean {
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return a === b;
  const [fields, others] = [a, b] as Record<string, unknown>[];
  const names = new Set([...Object.keys(fields!), ...Object.keys(others!)]);
  return [...names].every((name) => isSameJson(fields![name], others![name]));
}

/** Adds to the server's content what only the device's copy of the message holds. */
export function withDeviceFields(content: object, copy: LocalMessage | undefined): object {
  const { type } = content as { type: string };
  if (!copy) return content;
  const own: Record<string, unknown> = { ...readContent(copy.content) };
  const names = own.type === type ? (KEPT_ON_DEVICE[type] ?? []) : [];
  const kept = names.filter((name) => own[name] != null).map((name) => [name, own[name]]);
  return { ...content, ...getGroupFields(copy.content), ...Object.fromEntries(kept) };
}
