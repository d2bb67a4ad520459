import { Switch } from 'react-native';
import type { ThemedSwitchProps } from './themedSwitchProps';
import { useTrackColors } from './useTrackColors';

/** The platform's switch in the app's colours. */
export const ThemedSwitch = (props: ThemedSwitchProps) => {
  const { value, onValueChange, disabled = false, accessibilityLabel } = props;
  return (
    <Switch
      {...{ value, onValueChange, disabled, accessibilityLabel }}
      trackColor={useTrackColors(props)}
      thumbColor="#ffffff"
      // An iPhone's would hang at the top of its row.
      style={{ alignSelf: 'center', transform: [{ scale: 0.8 }] }}
    />
  );
};
