import { useTheme } from '@/ui/theme';
import { resolveBubbleStyleColors } from './bubbleColors';
import { useChatStyleConfig } from './useChatStyleConfig';

/** Returns the colours for bubbles without a theme in the current chat. */
export function useBubbleColors(): ReturnType<typeof resolveBubbleStyleColors> {
  const { colors } = useTheme();
  const { customBubbleStyle } = useChatStyleConfig();
  return resolveBubbleStyleColors(colors, customBubbleStyle);
}
