import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { useThemeContext } from '@/ui/theme';
import { SCREEN_BACKGROUND_DOTS_PATH, SCREEN_BACKGROUND_SIZE } from './patterns';

export function FavoritesDotBackground() {
  const isDark = useThemeContext().colorScheme === 'dark';
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      pointerEvents="none"
      style={StyleSheet.absoluteFill}
      className="bg-surface-muted dark:bg-background"
    >
      <View style={StyleSheet.absoluteFill} className="dark:bg-primary/[0.04]" />
      <Svg
        width="100%"
        height="100%"
        viewBox={`0 0 ${SCREEN_BACKGROUND_SIZE.width} ${SCREEN_BACKGROUND_SIZE.height}`}
        preserveAspectRatio="xMidYMid slice"
      >
        <Path d={SCREEN_BACKGROUND_DOTS_PATH} fill={isDark ? '#393939' : '#F0F0F0'} />
      </Svg>
    </View>
  );
}
