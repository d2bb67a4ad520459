import type { ReactNode } from 'react';
import { Pressable, View, type StyleProp, type ViewStyle } from 'react-native';
import { usePressGuard } from '@/ui/kit/usePressGuard';
import { HOLD_MS, useHold } from '../menu/hold';

interface CardPressProps {
  label: string;
  style?: StyleProp<ViewStyle>;
  /** Without it, the card does not look as if it could be pressed. */
  onPress?: () => void;
  children: ReactNode;
}

/** A card in a bubble's place. A long press belongs to the menu around it. */
export function CardPress({ label, style, onPress, children }: CardPressProps) {
  const hold = useHold();
  const press = usePressGuard(() => onPress?.());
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
