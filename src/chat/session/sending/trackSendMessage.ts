import type { MessageType } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { readContent, type Contact, type LocalMessage, type StoredAction } from '@/model';
import type { SubmitOptions } from '../types';

const TRANSFER_TYPES = {
  pending: 'transfer',
  rejected: 'transfer_refund',
  received: 'transfer_receive',
};

/** What is told of some kinds beside their name. */
function describe(action: StoredAction): object {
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

/** Reports what kind of message was sent, and none of its words. */
export function trackSendMessage(
  message: LocalMessage,
  kind: MessageType,
  contact?: Contact,
  topic?: SubmitOptions['topic'],
): void {
  const action = readContent(message.content);
  sensorTrack.click('send_message', {
    app_add_info: contact?.templateId ? { id: contact.templateId, type: 'TEMPLATE' } : {},
    content_info: {
      id: message.id,
      type: 'MESSAGE',
      ...(action.type === 'user_voice' && { time: String(action.duration) }),
    },
    content_add_info: {
      type: action.quotedMessage ? 'quote' : kind,
      ...describe(action),
      ...(topic?.id !== undefined && { id: String(topic.id) }),
    },
  });
}
