import { useTheme } from '../theme/useTheme';
import type { ThemedSwitchProps } from './themedSwitchProps';

/** Track colours of switches that are off. On dark pages, a light track would look switched on. */
const INACTIVE_TRACK_COLORS = { light: '#EADDD9', dark: '#5C5654' };

/**
 * Returns the track colours of a switch: `true` is the colour if the switch is on, `false` if it is
 * off.
 */
export function useSwitchTrackColors({
  activeTrackColor = '#FF9CBE',
  inactiveTrackColor,
}: ThemedSwitchProps) {
  const { colorScheme } = useTheme();
  return {
    true: activeTrackColor,
    false: inactiveTrackColor ?? INACTIVE_TRACK_COLORS[colorScheme],
  };
}
