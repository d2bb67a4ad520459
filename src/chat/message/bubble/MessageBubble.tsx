import { useChatStyleConfig } from '../style/useChatStyleConfig';
import { BubbleFrame, type BubbleFrameProps } from './BubbleFrame';

/** A bubble in the style that the user has chosen for the chat. */
export const MessageBubble = (frameProps: Omit<BubbleFrameProps, 'id' | 'customStyle'>) => (
  <BubbleFrame id={useChatStyleConfig().bubbleTheme} {...frameProps} />
);
