import type { ReactNode } from 'react';
import { View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useKeyboardHeight } from '../../composer/panels/useKeyboardHeight';
import type { ChatDock } from '../dock/useChatDock';

interface ListPlaceProps {
  dock: ChatDock;
  onLayout?: () => void;
  children: ReactNode;
}

/** Around the list. A touch closes the panels; one that floats pushes the messages up. */
export function ListPlace({ dock, onLayout, children }: ListPlaceProps) {
  const { composer, isGlass, panelHeight } = dock;
  const keyboard = useKeyboardHeight();
  const push = useAnimatedStyle(() => ({
    transform: [{ translateY: isGlass ? -Math.max(0, panelHeight.value + keyboard.value) : 0 }],
  }));
  const closePanels = () => {
    composer.current?.closeStickerPicker();
    composer.current?.closeImageMenu();
    return false;
  };
  return (
    <Animated.View style={[{ flex: 1 }, isGlass && push]}>
      <View className="flex-1" onStartShouldSetResponderCapture={closePanels} onLayout={onLayout}>
        {children}
      </View>
    </Animated.View>
  );
}
