import { isUserWhiteTextTheme } from '@/ui/bubbles';
import { useThemeContext } from '@/ui/theme';
import { resolveBubbleStyleColors } from '../style/bubbleColors';
import { useChatStyleConfig } from '../style/useChatStyleConfig';
import type { MessageSender } from './BubbleFrame';

/**
 * The text colour in a role's themed bubbles. Dark in both colour schemes, because the images of
 * the themes are always light.
 */
export const THEMED_ROLE_BUBBLE_TEXT_COLOR = '#3A2E2E';

export function useBubbleTextColor(sender: MessageSender): string {
  const { colors } = useThemeContext();
  const { bubbleTheme, customBubbleStyle } = useChatStyleConfig();
  if (!bubbleTheme) {
    const { selfTextColor, otherTextColor } = resolveBubbleStyleColors(colors, customBubbleStyle);
    return sender === 'user' ? selfTextColor : otherTextColor;
  }
  if (sender === 'role') return THEMED_ROLE_BUBBLE_TEXT_COLOR;
  return isUserWhiteTextTheme(bubbleTheme)
    ? '#ffffff'
    : customBubbleStyle?.selfTextColor || '#000000';
}
