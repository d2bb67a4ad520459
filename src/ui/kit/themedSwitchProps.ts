import type { SwitchProps } from 'react-native';

export interface ThemedSwitchProps extends Pick<
  SwitchProps,
  'value' | 'onValueChange' | 'disabled' | 'accessibilityLabel'
> {
  activeTrackColor?: string;
  inactiveTrackColor?: string;
}
