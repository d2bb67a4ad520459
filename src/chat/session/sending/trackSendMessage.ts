import { MessageType } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { readContent, type Contact, type LocalMessage } from '@/model';

/** Reports what kind of message was sent, and none of its words. */
export function trackSendMessage(
  message: LocalMessage,
  kind: MessageType,
  contact?: Contact,
): void {
  const action = readContent(message.content);
  const type = kind === MessageType.Tap ? 'TICKLE' : action.quotedMessage ? 'quote' : kind;
  sensorTrack.click('send_message', {
    app_add_info: contact?.templateId ? { id: contact.templateId, type: 'TEMPLATE' } : {},
    content_info: { id: message.id, type: 'MESSAGE' },
    content_add_info: { type, ...(action.type === 'sticker' && { id: action.name }) },
  });
}
