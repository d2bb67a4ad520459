import { isUserWhiteTextTheme, type BubbleThemeKey } from '@/ui/bubbles';
import { ThemedText } from '@/ui/kit';
import { BubbleFrame, type MessageSender } from '../../message/bubble/BubbleFrame';
import { THEMED_ROLE_BUBBLE_TEXT_COLOR } from '../../message/bubble/useBubbleTextColor';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';

interface SampleBubbleProps {
  sender: MessageSender;
  theme?: BubbleThemeKey;
  /** The colours of the bubble if it has no theme. */
  colors?: CustomBubbleStyle;
  text: string;
  numberOfLines?: number;
}

function getTextColor({ sender, theme, colors }: SampleBubbleProps): string | undefined {
  if (!theme) return sender === 'user' ? colors?.selfTextColor : colors?.otherTextColor;
  if (sender === 'role') return THEMED_ROLE_BUBBLE_TEXT_COLOR;
  return isUserWhiteTextTheme(theme) ? '#ffffff' : '#000000';
}

/** A bubble with a sample text, in a theme or in custom colours. */
export const SampleBubble = (props: SampleBubbleProps) => (
  <BubbleFrame sender={props.sender} id={props.theme} customStyle={props.colors}>
    <ThemedText color={getTextColor(props)} numberOfLines={props.numberOfLines}>
      {props.text}
    </ThemedText>
  </BubbleFrame>
);
