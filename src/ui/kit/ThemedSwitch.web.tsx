import { Pressable, View } from 'react-native';
import { cn } from '@/core/app';
import type { ThemedSwitchProps } from './themedSwitchProps';
import { useSwitchTrackColors } from './useSwitchTrackColors';

/** A switch for browsers, which have no native switch. */
export function ThemedSwitch(props: ThemedSwitchProps) {
  const { value = false, onValueChange, disabled = false, accessibilityLabel } = props;
  const track = useSwitchTrackColors(props);
  return (
    <Pressable
      role="switch"
      aria-checked={value}
      accessibilityLabel={accessibilityLabel}
      disabled={disabled}
      onPress={() => onValueChange?.(!value)}
      className={cn('h-11 w-12 items-center justify-center rounded-full', disabled && 'opacity-50')}
    >
      <View
        className="h-[25px] w-[42px] rounded-full p-0.5 transition-colors duration-200"
        style={{ backgroundColor: track[value ? 'true' : 'false'] }}
      >
        <View
          className={cn(
            'h-[21px] w-[21px] rounded-full bg-white shadow-sm transition-transform duration-200',
            value && 'translate-x-[17px]',
          )}
        />
      </View>
    </Pressable>
  );
}
