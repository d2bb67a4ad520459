import { isValidJson } from '@/core/app';
import type { GiftMessageAction, LocalMessage } from '@/model';

export type OpenedGift = Partial<
  Pick<GiftMessageAction, 'productCode' | 'cabinetEntryId' | 'message'>
>;

/** What a gift message says of its gift; nothing when it cannot be read. */
export function readGift(message?: LocalMessage | null): OpenedGift | undefined {
  if (!message?.content || !isValidJson(message.content)) return undefined;
  const gift = JSON.parse(message.content) as OpenedGift | null;
  return gift && typeof gift === 'object' ? gift : undefined;
}
