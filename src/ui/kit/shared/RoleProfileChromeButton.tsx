import type { ReactNode } from 'react';
import { View } from 'react-native';
import { rgbToHex } from '../../theme/colorFormats';
import { useTheme } from '../../theme/useTheme';
import { AdaptiveGlass } from '../AdaptiveGlass';
import { Button } from '../Button';

interface RoleProfileChromeButtonProps {
  onPress: () => void;
  accessibilityLabel: string;
  /** An icon, 40 points in size. */
  children: ReactNode;
  blurIntensity?: number;
}

/** A glass button in the header of a page with a large image. */
export function RoleProfileChromeButton({
  onPress,
  accessibilityLabel,
  children,
  blurIntensity = 8,
}: RoleProfileChromeButtonProps) {
  const { colors } = useTheme();
  return (
    <Button
      accessibilityLabel={accessibilityLabel}
      hitSlop={8}
      onPress={onPress}
      className="touch-target h-10 w-10 overflow-visible rounded-2xl"
    >
      <AdaptiveGlass
        blurIntensity={blurIntensity}
        fallbackColor={rgbToHex(colors.surface)}
        style={{
          width: 40,
          height: 40,
          borderRadius: 16,
          borderWidth: 0,
          alignItems: 'center',
          justifyContent: 'center',
        }}
      >
        {/* Browsers draw the icon below the glass unless it is wrapped in a view. */}
        <View>{children}</View>
      </AdaptiveGlass>
    </Button>
  );
}
