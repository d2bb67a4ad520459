import { Switch } from 'react-native';
import type { ThemedSwitchProps } from './themedSwitchProps';
import { useSwitchTrackColors } from './useSwitchTrackColors';

export const ThemedSwitch = (props: ThemedSwitchProps) => {
  const { value, onValueChange, disabled = false, accessibilityLabel } = props;
  return (
    <Switch
      {...{ value, onValueChange, disabled, accessibilityLabel }}
      trackColor={useSwitchTrackColors(props)}
      thumbColor="#ffffff"
      // By default, iOS aligns the switch to the top of its row.
      style={{ alignSelf: 'center', transform: [{ scale: 0.8 }] }}
    />
  );
};
