import type { LocalMessage } from '@/model';
import { createMessageFieldGetters } from './contentFields';

export interface ChatGiftAction {
  productCode: string;
  giftAction: 'send' | 'open';
  /** The note that the sender added to the gift. */
  message: string;
  cabinetEntryId: string;
  name?: string;
}

export interface ChatGiftRecord {
  message: LocalMessage;
  action: ChatGiftAction;
}

export function parseChatGiftAction(content: string): ChatGiftAction | undefined {
  const { type, getText, getValue } = createMessageFieldGetters({ content });
  const productCode = getText('productCode') || getText('giftId');
  const giftAction = getValue('giftAction') ?? 'send';
  if (type !== 'gift' || !productCode) return undefined;
  if (giftAction !== 'send' && giftAction !== 'open') return undefined;
  return {
    productCode,
    giftAction,
    message: getText('message'),
    cabinetEntryId: getText('cabinetEntryId'),
    name: getText('name') || undefined,
  };
}

/**
 * Returns all gifts in a chat, newest first. A gift can have two messages: one when the gift is
 * sent, and one when it is opened. The list then leaves out the message about the opening.
 */
export function getChatGiftRecords(messages: LocalMessage[]): ChatGiftRecord[] {
  const records: ChatGiftRecord[] = [];
  const indexes = new Map<string, number>();
  for (const message of [...messages].sort((a, b) => a.createdAt - b.createdAt)) {
    const action = parseChatGiftAction(message.content);
    if (!action) continue;
    const record = { message, action };
    const key = action.cabinetEntryId && `${action.cabinetEntryId}:${action.productCode}`;
    const index = indexes.get(key);
    const isSending = action.giftAction === 'send';
    if (!key || index === undefined) {
      if (key) indexes.set(key, records.length);
      records.push(record);
    } else if (isSending && records[index]?.action.giftAction === 'open') {
      records[index] = record;
    } else if (isSending) {
      records.push(record);
    }
  }
  return records.sort((a, b) => b.message.createdAt - a.message.createdAt);
}
