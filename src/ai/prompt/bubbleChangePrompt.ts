import { i18n } from '@/core/i18n';
import type { PendingBubbleChange } from '@/core/state';

/** Builds the prompt that makes the role comment on the new design of the chat bubbles. */
export function buildBubbleChangePrompt({
  name,
  description,
}: Omit<PendingBubbleChange, 'contactId'>): string {
  const parts = [
    i18n.t('名称：{{name}}', { name }),
    description && i18n.t('描述：{{description}}', { description }),
  ];
  return i18n.t(
    '补充事件：用户刚刚更换了聊天气泡样式，新气泡信息如下——{{parts}}。请围绕对方更换气泡这一事件自然点评回应一下。',
    { parts: parts.filter(Boolean).join('，') },
  );
}
