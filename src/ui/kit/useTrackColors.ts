import { useTheme } from '../theme/useTheme';
import type { ThemedSwitchProps } from './themedSwitchProps';

/** On a dark page the light one would be the brightest thing, and read as on. */
const OFF = { light: '#EADDD9', dark: '#5C5654' };

/** The colours of a switch's track, on and off. */
export function useTrackColors({
  activeTrackColor = '#FF9CBE',
  inactiveTrackColor,
}: ThemedSwitchProps) {
  const { colorScheme } = useTheme();
  return { true: activeTrackColor, false: inactiveTrackColor ?? OFF[colorScheme] };
}
