import type { ReactNode } from 'react';
import { View } from 'react-native';

interface ChatComposerOverlayProps {
  /** Called with the composer's height, rounded to whole points. */
  onHeightChange?: (height: number) => void;
  children: ReactNode;
}

/**
 * Places the composer over the end of the list. Touches beside the controls of the composer reach
 * the list.
 */
export const ChatComposerOverlay = ({ onHeightChange, children }: ChatComposerOverlayProps) => (
  <View
    accessible={false}
    pointerEvents="box-none"
    className="absolute inset-x-0 bottom-0 z-10"
    onLayout={({ nativeEvent }) => onHeightChange?.(Math.ceil(nativeEvent.layout.height))}
  >
    {children}
  </View>
);
