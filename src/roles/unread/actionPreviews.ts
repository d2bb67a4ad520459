import { i18n } from '@/core/i18n';
import { isCurrentUserId } from '@/core/profile/storedIds';
import type {
  GiftMessageContent,
  RedPacketMessageContent,
  StickerMessageContent,
  TransferMessageContent,
} from '@/model';
import { getLocalizedGiftName } from '@/ui/gifts/giftTexts';

type MessageSenderType = 'user' | 'assistant';

export const getAnnouncementListPreview = (title?: string, content?: string): string =>
  title?.trim() || content?.trim() || '';

export function generateStickerLastMessage({ name }: Partial<StickerMessageContent>): string {
  const stickerName = name?.trim();
  return stickerName ? i18n.t('[表情] {{name}}', { name: stickerName }) : i18n.t('[表情]');
}

export function generateTransferLastMessage({
  content,
  role,
  currentUserId,
}: {
  content: Partial<TransferMessageContent>;
  role: MessageSenderType;
  currentUserId?: string;
}): string {
  if (content.status === 'received') return i18n.t('已接收');
  if (content.status === 'rejected') return i18n.t('已退还');
  if (role === 'user' && isCurrentUserId(content.transferRoleId, currentUserId))
    return i18n.t('你发起了一笔转账');
  if (role === 'assistant' && isCurrentUserId(content.receiverRoleId, currentUserId))
    return i18n.t('待你收款');
  return i18n.t('待收款');
}

export function generateRedPacketLastMessage({
  content,
  role,
}: {
  content: Partial<RedPacketMessageContent>;
  role: MessageSenderType;
}): string {
  if (content.status === 'claimed') return i18n.t(role === 'user' ? '你领取了红包' : '已领取');
  return i18n.t(content.status === 'expired' ? '已过期' : '待领取');
}

export function generateGiftLastMessage({
  content,
}: {
  content: Partial<GiftMessageContent>;
}): string {
  // Find the gift's name by its product code, because `content.name` may be missing or in another
  // language.
  const name = getLocalizedGiftName(content.productCode ?? '', content.name || i18n.t('礼物'));
  return content.giftAction === 'open' ? i18n.t('TA拆开了{{name}}', { name }) : name;
}

export const getVoiceMessagePreview = ({ duration }: { duration?: number }): string =>
  `[${i18n.t('语音')}] ${duration ? `${Math.ceil(duration)}"` : ''}`;
