import { useAtomValue } from '@/core/state';
import { useOptionalMessageContext } from '../MessageContext';
import { chatStyleConfigMapAtom, DEFAULT_CHAT_STYLE, type ChatStyleConfig } from './chatStyle';

type ChatStyle = Omit<ChatStyleConfig, 'defaultBubble'>;

/** The style of a conversation, or of the one in whose row this is asked. */
export function useChatStyleConfig(cid?: string): ChatStyle {
  const row = useOptionalMessageContext();
  const conversation = cid || row?.cid || row?.contact?.cid || '';
  const style = useAtomValue(chatStyleConfigMapAtom)[conversation] ?? DEFAULT_CHAT_STYLE;
  const { defaultBubble, bubbleTheme, customBubbleStyle, readReceiptStyleKey } = style;
  return defaultBubble
    ? { readReceiptStyleKey }
    : { bubbleTheme, customBubbleStyle, readReceiptStyleKey };
}
