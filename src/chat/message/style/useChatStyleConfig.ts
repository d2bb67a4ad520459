import { useAtomValue } from '@/core/state';
import { useOptionalMessageContext } from '../MessageContext';
import { chatStyleConfigMapAtom, DEFAULT_CHAT_STYLE, type ChatStyleConfig } from './chatStyle';

type AppliedChatStyle = Omit<ChatStyleConfig, 'defaultBubble'>;

/**
 * Returns the style of a conversation. Components in a message row can omit `cid` to get the style
 * of the row's conversation.
 */
export function useChatStyleConfig(cid?: string): AppliedChatStyle {
  const row = useOptionalMessageContext();
  const conversationId = cid || row?.cid || row?.contact?.cid || '';
  const style = useAtomValue(chatStyleConfigMapAtom)[conversationId] ?? DEFAULT_CHAT_STYLE;
  const { defaultBubble, bubbleTheme, customBubbleStyle, readReceiptStyleKey } = style;
  return defaultBubble
    ? { readReceiptStyleKey }
    : { bubbleTheme, customBubbleStyle, readReceiptStyleKey };
}
