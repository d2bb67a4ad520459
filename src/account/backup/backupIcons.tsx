import { Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';
import { rgbToHex, useTheme } from '@/ui/theme';

const STROKE_PROPS = { strokeWidth: 1.7, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/** A clock with an arrow that turns backwards. */
export function RestoreIcon() {
  const { colors } = useTheme();
  return (
    <Icon width={24} view={[24, 24]}>
      <Path
        d="M4.2 9.4a8.2 8.2 0 1 1-.3 4.500M4 5v4.600h4.600M12 8v4.300l3 1.800"
        stroke={rgbToHex(colors.primary)}
        {...STROKE_PROPS}
      />
    </Icon>
  );
}

/** An arrow that points out of a box. */
export function ShareIcon() {
  const { colors } = useTheme();
  return (
    <Icon width={20} view={[24, 24]}>
      <Path
        d="M12 14.500V3.800M8 7.500l4-4 4 4M7 10.800H6a1.800 1.800 0 0 0-1.800 1.800v6a1.800 1.800 0 0 0 1.800 1.800h12a1.800 1.800 0 0 0 1.800-1.800v-6a1.800 1.800 0 0 0-1.800-1.800h-1"
        stroke={rgbToHex(colors.text)}
        {...STROKE_PROPS}
      />
    </Icon>
  );
}
