import { useTheme } from '@/ui/theme';
import { resolveBubbleStyleColors } from './bubbleColors';
import { useChatStyleConfig } from './useChatStyleConfig';

/** Returns the current chat's colours for bubbles that do not use a bubble theme. */
export function useBubbleColors(): ReturnType<typeof resolveBubbleStyleColors> {
  const { colors } = useTheme();
  const { customBubbleStyle } = useChatStyleConfig();
  return resolveBubbleStyleColors(colors, customBubbleStyle);
}
