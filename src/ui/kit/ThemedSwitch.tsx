import { Switch } from 'react-native';
import type { ThemedSwitchProps } from './themedSwitchProps';

/** The platform's switch in the app's colours. */
export const ThemedSwitch = ({
  activeTrackColor = '#FF9CBE',
  inactiveTrackColor = '#EADDD9',
  disabled = false,
  ...control
}: ThemedSwitchProps) => (
  <Switch
    {...control}
    disabled={disabled}
    trackColor={{ false: inactiveTrackColor, true: activeTrackColor }}
    thumbColor="#ffffff"
    style={{ transform: [{ scale: 0.8 }] }}
  />
);
