import type { ReactNode } from 'react';
import { Pressable, View, type StyleProp, type ViewStyle } from 'react-native';
import { useIgnoreDoublePress } from '@/ui/kit/useIgnoreDoublePress';
import { LONG_PRESS_DELAY_MS, useBubbleLongPress } from '../menu/bubbleLongPress';

interface PressableCardProps {
  label: string;
  style?: StyleProp<ViewStyle>;
  /** Called on a press. If undefined, the card is not a button. */
  onPress?: () => void;
  children: ReactNode;
}

/** A card in a bubble. A press calls `onPress`, and a long press opens the bubble's menu. */
export function PressableCard({ label, style, onPress, children }: PressableCardProps) {
  const openMenu = useBubbleLongPress();
  const handlePress = useIgnoreDoublePress(() => onPress?.());
  if (!onPress) return <View style={style}>{children}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      className="active:opacity-80"
      style={style}
      onPress={handlePress}
      onLongPress={openMenu}
      delayLongPress={LONG_PRESS_DELAY_MS}
    >
      {children}
    </Pressable>
  );
}
