import { useChatStyleConfig } from '../style/useChatStyleConfig';
import { BubbleFrame, type BubbleFrameProps } from './BubbleFrame';

/** The bubble of a message, as the user chose it for this chat. */
export const MessageBubble = (bubble: Omit<BubbleFrameProps, 'id' | 'customStyle'>) => (
  <BubbleFrame id={useChatStyleConfig().bubbleTheme} {...bubble} />
);
