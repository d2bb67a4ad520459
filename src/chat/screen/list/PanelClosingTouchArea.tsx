import type { ReactNode } from 'react';
import { View } from 'react-native';
import type { ChatLayout } from '../layout/useChatLayout';

interface PanelClosingTouchAreaProps {
  layout: Pick<ChatLayout, 'composer'>;
  onLayout?: () => void;
  children: ReactNode;
}

/** The view around the list. Touching it closes the panels of the composer. */
export function PanelClosingTouchArea({
  layout: { composer },
  onLayout,
  children,
}: PanelClosingTouchAreaProps) {
  const closePanels = () => {
    composer.current?.closeStickerPicker();
    composer.current?.closeImageMenu();
    return false;
  };
  return (
    <View className="flex-1" onStartShouldSetResponderCapture={closePanels} onLayout={onLayout}>
      {children}
    </View>
  );
}
