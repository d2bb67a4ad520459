import { useTheme } from '@/ui/theme';
import { resolveBubbleStyleColors } from './bubbleColors';
import { useChatStyleConfig } from './useChatStyleConfig';

/** The colours of this chat's plain bubbles. */
export function useBubbleColors(): ReturnType<typeof resolveBubbleStyleColors> {
  const { colors } = useTheme();
  const { customBubbleStyle } = useChatStyleConfig();
  return resolveBubbleStyleColors(colors, customBubbleStyle);
}
