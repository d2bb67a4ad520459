import type { ReactNode } from 'react';
import { View } from 'react-native';
import type { ChatDock } from '../dock/useChatDock';

interface ListPlaceProps {
  dock: Pick<ChatDock, 'composer'>;
  onLayout?: () => void;
  children: ReactNode;
}

/** The view around the list. Touching it closes the composer's panels. */
export function ListPlace({ dock: { composer }, onLayout, children }: ListPlaceProps) {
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
