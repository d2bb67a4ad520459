import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import { Button } from '@/ui/kit';

interface CallActionButtonProps {
  label: string;
  icon: ReactNode;
  onPress: () => void;
  /**
   * Whether the feature that the button controls, such as the speaker, is on. The button is then
   * white.
   */
  active?: boolean;
  danger?: boolean;
  disabled?: boolean;
}

export const CallActionButton = ({
  label,
  icon,
  onPress,
  active = false,
  danger = false,
  disabled = false,
}: CallActionButtonProps) => (
  <View className="w-[104px] shrink items-center gap-2.5">
    <Button
      accessibilityLabel={label}
      className={cn(
        'h-16 w-16 rounded-full',
        danger ? 'bg-danger' : active ? 'bg-white' : 'bg-white/15',
        disabled && 'opacity-40',
      )}
      disabled={disabled}
      onPress={onPress}
    >
      {icon}
    </Button>
    <Text aria-hidden numberOfLines={2} className="text-center text-[12px] leading-4 text-white/80">
      {label}
    </Text>
  </View>
);
