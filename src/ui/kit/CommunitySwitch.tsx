import { Pressable, View } from 'react-native';
import { cn } from '@/core/app';

interface CommunitySwitchProps {
  value: boolean;
  onValueChange: (value: boolean) => void;
  disabled?: boolean;
  accessibilityLabel?: string;
}

const HIT_SLOP = { top: 7, bottom: 7 };

export const CommunitySwitch = ({
  value,
  onValueChange,
  disabled,
  accessibilityLabel,
}: CommunitySwitchProps) => (
  <Pressable
    role="switch"
    aria-checked={value}
    accessibilityLabel={accessibilityLabel}
    hitSlop={HIT_SLOP}
    disabled={disabled}
    onPress={() => onValueChange(!value)}
    className={cn(
      'touch-target h-[31px] w-[51px] justify-center rounded-2xl p-0.5',
      value ? 'items-end' : 'items-start',
    )}
    style={{ backgroundColor: value ? '#FF9CBE' : 'rgba(120, 120, 128, 0.16)' }}
  >
    <View className="h-[27px] w-[27px] rounded-[14px] bg-white shadow-sm" />
  </Pressable>
);
