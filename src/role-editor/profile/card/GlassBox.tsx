import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { useTheme } from '@/ui/theme';
import { overlayColor, ROLE_PROFILE_CARD } from '../cardGeometry';
import { CardGlass } from './CardGlass';

interface GlassBoxProps extends ViewProps {
  radius: number;
  children: ReactNode;
}

/** A rounded box, used for the role's profile card and for the small bar that replaces it. */
export function GlassBox({ radius, style, children, ...view }: GlassBoxProps) {
  const { colors, colorScheme } = useTheme();
  const isDark = colorScheme === 'dark';
  const { innerStroke, innerStrokeDark } = ROLE_PROFILE_CARD;
  return (
    <View {...view} style={[{ overflow: 'hidden', borderRadius: radius }, style]}>
      <CardGlass overlay={overlayColor(isDark, colors.surface)} tint={colorScheme} />
      {children}
      {/*
       * The border is a separate view above the background. Otherwise, the images would be visible
       * through the border.
       */}
      <View
        pointerEvents="none"
        style={[
          StyleSheet.absoluteFill,
          {
            borderRadius: radius,
            borderWidth: 1,
            borderColor: isDark ? innerStrokeDark : innerStroke,
          },
        ]}
      />
    </View>
  );
}
