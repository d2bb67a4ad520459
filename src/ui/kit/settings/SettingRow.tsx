import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import { Arrow } from '../../icons/general/Arrow';
import { useTheme } from '../../theme/useTheme';
import { Button } from '../Button';
import { DANGER_TEXT_CLASS } from '../dangerText';
import { ThemedSwitch } from '../ThemedSwitch';

interface SettingRowBaseProps {
  title: string;
  /** A second line in smaller text. */
  note?: string;
  /** Shown before the title. */
  icon?: ReactNode;
  /** Shown after the title. Usually a red dot. */
  mark?: ReactNode;
  isDestructive?: boolean;
  disabled?: boolean;
}

type SettingRowProps = SettingRowBaseProps &
  (
    | {
        /** Opens another page or a sheet. Rows with this callback end with an arrow. */
        onPress: () => void;
        /** The current value, shown before the arrow. */
        value?: string;
        /** Shown instead of the arrow. */
        right?: ReactNode;
      }
    | { isOn: boolean; onToggle: (isOn: boolean) => void }
    /** A row that cannot be pressed. */
    | { value?: string; right?: ReactNode; onPress?: undefined }
  );

/**
 * Track colours of switches that are off. On dark cards, the default colour would look switched on.
 */
const INACTIVE_SWITCH_COLORS = { light: undefined, dark: '#474747' };

const ROW_CLASS = 'min-h-[52px] w-full flex-row items-center justify-between gap-3 px-4';

/** A row in a `SettingGroup`. It opens another page, contains a switch, or only shows a value. */
export function SettingRow(props: SettingRowProps) {
  const { title, note, icon, mark, isDestructive, disabled } = props;
  const { colorScheme } = useTheme();
  const row = cn(ROW_CLASS, note ? 'py-3' : 'py-2');
  const text = (
    <View className="shrink flex-row items-center gap-3">
      {icon}
      <View className="shrink">
        <View className="flex-row items-center gap-1.5">
          <Text
            className={cn(
              'shrink text-[16px] leading-[22px]',
              isDestructive ? DANGER_TEXT_CLASS : 'text-text',
            )}
          >
            {title}
          </Text>
          {mark}
        </View>
        {note ? <Text className="text-[13px] leading-[18px] text-text/70">{note}</Text> : null}
      </View>
    </View>
  );

  if ('onToggle' in props) {
    return (
      <View className={row}>
        {text}
        {/*
         * The switch is 44 points high, so that it is easy to press. The negative margin keeps the
         * row as high as other rows.
         */}
        <View className="-my-2">
          <ThemedSwitch
            accessibilityLabel={title}
            value={props.isOn}
            disabled={disabled}
            inactiveTrackColor={INACTIVE_SWITCH_COLORS[colorScheme]}
            onValueChange={props.onToggle}
          />
        </View>
      </View>
    );
  }

  const { value, right, onPress } = props;
  const end = (
    <View className="max-w-[55%] flex-row items-center gap-1">
      {value ? (
        <Text numberOfLines={1} className="shrink text-[14px] leading-5 text-text/70">
          {value}
        </Text>
      ) : null}
      {right ?? (onPress ? <Arrow /> : null)}
    </View>
  );
  if (!onPress) {
    return (
      <View className={row}>
        {text}
        {end}
      </View>
    );
  }
  return (
    <Button
      disabled={disabled}
      onPress={onPress}
      className={cn(row, 'focus-visible:-outline-offset-2', disabled && 'opacity-50')}
    >
      {text}
      {end}
    </Button>
  );
}
