import { useAtomValue } from '@/core/state';
import { useOptionalMessageContext } from '../MessageContext';
import { chatStyleConfigMapAtom, DEFAULT_CHAT_STYLE, type ChatStyleConfig } from './chatStyle';

type ChatStyle = Omit<ChatStyleConfig, 'defaultBubble'>;

/**
 * Returns the style of the conversation with this `cid`. Without a `cid`, message rows get the
 * style of their own conversation.
 */
export function useChatStyleConfig(cid?: string): ChatStyle {
  const row = useOptionalMessageContext();
  const conversationId = cid || row?.cid || row?.contact?.cid || '';
  const style = useAtomValue(chatStyleConfigMapAtom)[conversationId] ?? DEFAULT_CHAT_STYLE;
  const { defaultBubble, bubbleTheme, customBubbleStyle, readReceiptStyleKey } = style;
  return defaultBubble
    ? { readReceiptStyleKey }
    : { bubbleTheme, customBubbleStyle, readReceiptStyleKey };
}
