import { isUserWhiteTextTheme } from '@/ui/bubbles';
import { useThemeContext } from '@/ui/theme';
import { resolveBubbleStyleColors } from '../style/bubbleColors';
import { useChatStyleConfig } from '../style/useChatStyleConfig';
import type { MessageSender } from './BubbleFrame';

/** Bubble themes have light images in both colour schemes, so the text is always dark. */
export const THEMED_ROLE_TEXT_COLOR = '#3A2E2E';

/** Returns the text colour for bubbles of the current chat. */
export function useBubbleTextColor(sender: MessageSender): string {
  const { colors } = useThemeContext();
  const { bubbleTheme, customBubbleStyle } = useChatStyleConfig();
  if (!bubbleTheme) {
    const { selfTextColor, otherTextColor } = resolveBubbleStyleColors(colors, customBubbleStyle);
    return sender === 'user' ? selfTextColor : otherTextColor;
  }
  if (sender === 'role') return THEMED_ROLE_TEXT_COLOR;
  return isUserWhiteTextTheme(bubbleTheme)
    ? '#ffffff'
    : customBubbleStyle?.selfTextColor || '#000000';
}
