import type { ReactNode } from 'react';
import { View } from 'react-native';

interface ChatComposerOverlayProps {
  /** In whole points. */
  onHeightChange?: (height: number) => void;
  children: ReactNode;
}

/** Lies over the end of the list, which takes the touches beside its content. */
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
