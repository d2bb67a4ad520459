import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import { CommunitySwitch } from '@/ui/kit';

interface CommunitySettingRowProps {
  label: string;
  value: boolean;
  onChange: (value: boolean) => void;
  disabled?: boolean;
  /** Whether the row is indented, because its setting belongs to the setting above. */
  isIndented?: boolean;
}

export const CommunitySettingRow = ({
  label,
  value,
  onChange,
  disabled,
  isIndented = false,
}: CommunitySettingRowProps) => (
  <View
    className={cn(
      'min-h-[52px] w-full flex-row items-center justify-between gap-3 py-2 pr-4',
      isIndented ? 'pl-8' : 'pl-4',
    )}
  >
    <Text className="shrink text-[16px] leading-[22px] text-text">{label}</Text>
    <CommunitySwitch
      accessibilityLabel={label}
      value={value}
      disabled={disabled}
      onValueChange={onChange}
    />
  </View>
);
