import { readContent, type LocalMessage } from '@/model';

/*
 * The server keeps less of a message than the device does, and an edit may not have reached it
 * yet. Its copy must not take away what only the device has.
 */

const KEPT_ON_DEVICE: Record<string, string[]> = {
  gift: ['name', 'quantity', 'price', 'coOwnerName', 'replyToGiftId'],
  user_voice: ['url'],
  voice_message: ['url'],
};

/** The user changed the message, and the server has not taken the change. */
export const isUnsent = ({ syncStatus, version }: LocalMessage): boolean =>
  syncStatus === 'pending' || (syncStatus === 'failed' && (version ?? 1) > 1);

/** Adds to the server's content what only the device's copy of the message holds. */
export function withDeviceFields(content: object, copy: LocalMessage | undefined): object {
  const { type } = content as { type: string };
  const own: Record<string, unknown> = copy ? { ...readContent(copy.content) } : {};
  if (own.type !== type) return content;
  const fields = (KEPT_ON_DEVICE[type] ?? []).filter((field) => own[field] != null);
  return { ...content, ...Object.fromEntries(fields.map((field) => [field, own[field]])) };
}
