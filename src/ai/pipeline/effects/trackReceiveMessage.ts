import { sensorTrack } from '@/core/analytics';
import { atomStore, configAtom } from '@/core/state';
import type { Contact } from '@/model';
import type { RoleAction } from '../../reply/replyAction';

type MessageSender = Pick<Contact, 'id' | 'name'>;

const ANALYTICS_TYPES_BY_TRANSFER_STATUS: Readonly<Record<string, string>> = {
  pending: 'transfer',
  rejected: 'transfer_refund',
};

/**
 * Returns the analytics properties of a message. Returns undefined if the role's action does not
 * send a message.
 */
function getMessageAnalyticsInfo(action: RoleAction, voice: Contact['voice']): object | undefined {
  switch (action.type) {
    case 'text':
    case 'voice_message':
      return action.type === 'voice_message' || voice?.frequency === 'always'
        ? { type: 'VOICE', id: voice?.voiceId }
        : { type: 'text' };
    case 'sticker':
      return { type: 'STICKER', id: action.name };
    case 'tap':
      return { type: 'TICKLE', content: atomStore.get(configAtom).tapSuffixMode ?? 'auto' };
    case 'transfer': {
      const type = ANALYTICS_TYPES_BY_TRANSFER_STATUS[String(action.status)] ?? 'transfer_receive';
      const content = String(action.amount);
      return action.status === 'pending' ? { type, content, id: action.id } : { type, content };
    }
    case 'recalled_message':
      return { type: 'withdraw' };
    default:
      return undefined;
  }
}

/**
 * Reports a received message to analytics. `chatRole` is the role whose chat the message belongs
 * to.
 */
export function trackReceiveMessage(
  action: RoleAction,
  sender: MessageSender | undefined,
  chatRole?: Contact,
): void {
  if (action.type === 'red_packet') {
    sensorTrack.view('receive_red_packet', {
      content_info: { id: action.redPacketId, type: 'RED_PACKET' },
      content_add_info: { type: action.redPacketType },
    });
    return;
  }
  const content_add_info = getMessageAnalyticsInfo(action, chatRole?.voice);
  if (!content_add_info) return;
  const isRecall = action.type === 'recalled_message';
  sensorTrack.track('receive_message', {
    event_info: { action: isRecall ? 'CLICK' : 'VIEW', event: 'receive_message' },
    app_add_info:
      !isRecall && chatRole?.templateId ? { id: chatRole.templateId, type: 'TEMPLATE' } : {},
    content_info: { id: action.messageId, type: 'MESSAGE', time: String(Date.now()) },
    content_add_info,
    page_info: { id: sender?.id ?? '', title: sender?.name ?? '', type: 'ROLE' },
  });
}
