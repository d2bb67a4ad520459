import { useTheme } from '../theme/useTheme';
import type { ThemedSwitchProps } from './themedSwitchProps';

/** On a dark page, the light colour would make the switch look switched on. */
const INACTIVE_TRACK_COLORS = { light: '#EADDD9', dark: '#5C5654' };

/** Returns the colours of a switch's track, by whether the switch is on. */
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
