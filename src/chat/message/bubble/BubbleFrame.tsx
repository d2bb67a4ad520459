import type { ReactNode } from 'react';
import { View, type StyleProp, type ViewStyle } from 'react-native';
import { cn } from '@/core/app';
import { BubbleSliceFrame, DeepSeaGradientFrame, type BubbleThemeKey } from '@/ui/bubbles';
import { useThemeContext } from '@/ui/theme';
import { resolveBubbleStyleColors } from '../style/bubbleColors';
import type { CustomBubbleStyle } from '../style/chatStyle';
import { useChatStyleConfig } from '../style/useChatStyleConfig';

export type MessageSender = 'user' | 'role';

interface DefaultBubbleFrameProps {
  sender: MessageSender;
  /** Colours that override the chat's custom colours. */
  customStyle?: CustomBubbleStyle;
  children: ReactNode;
}

export interface BubbleFrameProps extends DefaultBubbleFrameProps {
  /** The theme of the bubble. If undefined, the bubble has plain colours. */
  id?: BubbleThemeKey;
  /** Class names of the row around the bubble. */
  className?: string;
  style?: StyleProp<ViewStyle>;
}

function DefaultBubbleFrame({ sender, customStyle, children }: DefaultBubbleFrameProps) {
  const { colors } = useThemeContext();
  const { customBubbleStyle } = useChatStyleConfig();
  const bubbleColors = resolveBubbleStyleColors(colors, customStyle ?? customBubbleStyle);
  const isUser = sender === 'user';
  return (
    <View
      className={cn(
        'shrink rounded-2xl border px-4 py-2',
        isUser ? 'rounded-tr-none' : 'rounded-tl-none',
      )}
      style={{
        backgroundColor: isUser
          ? bubbleColors.selfBackgroundColor
          : bubbleColors.otherBackgroundColor,
        borderColor: isUser ? bubbleColors.selfBorderColor : bubbleColors.otherBorderColor,
      }}
    >
      {children}
    </View>
  );
}

function renderBubbleFrame({ id, sender, customStyle, children }: BubbleFrameProps) {
  if (id === 'deep-sea-gradient') {
    return <DeepSeaGradientFrame sender={sender}>{children}</DeepSeaGradientFrame>;
  }
  return id ? (
    <BubbleSliceFrame id={id} sender={sender}>
      {children}
    </BubbleSliceFrame>
  ) : (
    <DefaultBubbleFrame sender={sender} customStyle={customStyle}>
      {children}
    </DefaultBubbleFrame>
  );
}

/**
 * The frame of a message bubble, without its content. The frame sets no text colour, so each text
 * inside must set its own.
 */
export const BubbleFrame = ({ className, style, ...frameProps }: BubbleFrameProps) => (
  <View
    className={cn(
      'items-end',
      frameProps.sender === 'user' ? 'flex-row-reverse' : 'flex-row',
      className,
    )}
    style={style}
  >
    {renderBubbleFrame(frameProps)}
  </View>
);
