/*
 * Reads the gift from the JSON content of a chat message, and returns undefined if the content is
 * missing or invalid.
 */
import { isValidJson } from '@/core/app';
import type { GiftMessageContent, LocalMessage } from '@/model';

export type OpenedGift = Partial<
  Pick<GiftMessageContent, 'productCode' | 'cabinetEntryId' | 'message'>
>;

export function parseGiftMessage(message?: LocalMessage | null): OpenedGift | undefined {
  if (!message?.content || !isValidJson(message.content)) return undefined;
  const gift = JSON.parse(message.content) as OpenedGift | null;
  // Valid JSON can also be `null`, a number or a string, which hold no gift.
  return gift && typeof gift === 'object' ? gift : undefined;
}
