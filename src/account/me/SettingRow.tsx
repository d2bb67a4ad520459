import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import { Arrow } from '@/ui/icons';
import { Button } from '@/ui/kit';

interface SettingRowProps {
  title: string;
  value?: string;
  isDestructive?: boolean;
  onPress: () => void;
}

export const SettingRow = ({ title, value, isDestructive, onPress }: SettingRowProps) => (
  <Button
    accessibilityLabel={value ? `${title}, ${value}` : title}
    onPress={onPress}
    className="min-h-[52px] w-full justify-between px-4"
  >
    <Text className={cn('text-[16px]', isDestructive ? 'text-danger' : 'text-text')}>{title}</Text>
    <View className="flex-row items-center gap-1">
      {value ? <Text className="text-[14px] text-text-muted">{value}</Text> : null}
      <Arrow />
    </View>
  </Button>
);
