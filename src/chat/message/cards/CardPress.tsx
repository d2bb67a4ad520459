import type { ReactNode } from 'react';
import { Pressable, View, type StyleProp, type ViewStyle } from 'react-native';
import { useIgnoreDoublePress } from '@/ui/kit/useIgnoreDoublePress';
import { HOLD_MS, useHold } from '../menu/hold';

interface CardPressProps {
  label: string;
  style?: StyleProp<ViewStyle>;
  /** Without a handler, the card is not a button. */
  onPress?: () => void;
  children: ReactNode;
}

/** A card that can be pressed. A long press opens the menu of the surrounding bubble. */
export function CardPress({ label, style, onPress, children }: CardPressProps) {
  const hold = useHold();
  const press = useIgnoreDoublePress(() => onPress?.());
  if (!onPress) return <View style={style}>{children}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      className="active:opacity-80"
      style={style}
      onPress={press}
      onLongPress={hold}
      delayLongPress={HOLD_MS}
    >
      {children}
    </Pressable>
  );
}
