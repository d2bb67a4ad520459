import { ActivityIndicator } from 'react-native';
import { Circle, Path } from 'react-native-svg';
import type { ToastType } from '@/platform/toast';
import { Icon } from '../../icons/Icon';
import { rgbToHex } from '../../theme/colorFormats';
import { useTheme } from '../../theme/useTheme';

const ICON_PATHS = { success: 'M6 10.3 8.8 13 14 7.4', error: 'M10 5.6v5.2M10 14.1v.1' };

export function ToastIcon({ type }: { type: Exclude<ToastType, 'blank'> }) {
  const { colors } = useTheme();
  if (type === 'loading') return <ActivityIndicator size={20} color={rgbToHex(colors.primary)} />;
  return (
    <Icon width={20} view={[20, 20]}>
      <Circle
        cx={10}
        cy={10}
        r={9}
        fill={rgbToHex(type === 'success' ? colors.success : colors.danger)}
      />
      <Path
        d={ICON_PATHS[type]}
        stroke="#ffffff"
        strokeWidth={1.9}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Icon>
  );
}
