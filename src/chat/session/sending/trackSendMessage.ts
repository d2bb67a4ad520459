import type { MessageType } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import {
  parseMessageContent,
  type Contact,
  type LocalMessage,
  type ParsedMessageContent,
} from '@/model';
import type { TextMessageOptions } from '../types';

const TRANSFER_TYPES = {
  pending: 'transfer',
  rejected: 'transfer_refund',
  received: 'transfer_receive',
};

/** Returns the analytics properties that only some message types have. */
function getMessageAnalyticsProperties(action: ParsedMessageContent): object {
  switch (action.type) {
    case 'sticker':
      return { id: action.name };
    case 'transfer':
      return {
        content: String(action.amount),
        type: TRANSFER_TYPES[action.status ?? 'received'],
      };
    case 'gift':
      return { id: action.giftId ?? '', type: 'send_gift' };
    case 'tap':
      return { type: 'TICKLE' };
    default:
      return {};
  }
}

/** Sends an analytics event about a sent message, without its text. */
export function trackSendMessage(
  message: LocalMessage,
  kind: MessageType,
  contact?: Contact,
  topic?: TextMessageOptions['topic'],
): void {
  const action = parseMessageContent(message.content);
  const contentInfo: Record<string, unknown> = { id: message.id, type: 'MESSAGE' };
  if (action.type === 'user_voice') contentInfo.time = String(action.duration);
  const details: Record<string, unknown> = {
    type: action.quotedMessage ? 'quote' : kind,
    ...getMessageAnalyticsProperties(action),
  };
  if (topic?.id !== undefined) details.id = String(topic.id);
  sensorTrack.click('send_message', {
    app_add_info: contact?.templateId ? { id: contact.templateId, type: 'TEMPLATE' } : {},
    content_info: contentInfo,
    content_add_info: details,
  });
}
