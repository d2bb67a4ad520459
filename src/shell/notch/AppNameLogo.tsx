import { StyleSheet, View } from 'react-native';
import { G, Path, RadialGradient, Rect, Stop } from 'react-native-svg';
import { SvgDefinitions } from '@/ui/icons/art/SvgDefinitions';
import { Icon } from '@/ui/icons/Icon';

export const WORDMARK_SIZE = { width: 58, height: 23 };

/** The outline of "Ombrin", as an SVG path. */
const APP_NAME_SVG_PATH =
  'M6.8 11.3a3.6 3.9 0 1 0 7.2 0a3.6 3.9 0 1 0-7.2 0' +
  'M17.1 9.5v5.6M17.1 12.2a2.2 2.65 0 0 1 4.4 0v2.9M21.5 12.2a2.2 2.65 0 0 1 4.4 0v2.9' +
  'M29.3 7v8M29.3 12.5a2.6 2.7 0 1 0 5.2 0a2.6 2.7 0 1 0-5.2 0' +
  'M37.6 9.5v5.6M37.6 12.5a2.9 2.95 0 0 1 2.9-2.95' +
  'M43.2 9.7v5.4M43.2 7v.01' +
  'M46.4 9.5v5.6M46.4 12.2a2.25 2.65 0 0 1 4.5 0v2.9';

/** The app's logo: its name on a coloured badge. */
export function AppNameLogo({ width, height }: { width: number; height: number }) {
  const view: [number, number] = [WORDMARK_SIZE.width, WORDMARK_SIZE.height];
  return (
    <View style={{ width, height }}>
      <Icon width={width} height={height} view={view}>
        <SvgDefinitions>
          <RadialGradient id="wordmark" cx="0.3" cy="0.15" r="1" gradientUnits="objectBoundingBox">
            <Stop offset="0" stopColor="#FFE7A8" />
            <Stop offset="0.45" stopColor="#FFC0B4" />
            <Stop offset="1" stopColor="#FF9CBE" />
          </RadialGradient>
        </SvgDefinitions>
        <Rect {...WORDMARK_SIZE} rx={WORDMARK_SIZE.height / 2} fill="url(#wordmark)" />
      </Icon>
      <View style={[StyleSheet.absoluteFill, styles.relief, { borderRadius: height / 2 }]} />
      <View style={StyleSheet.absoluteFill}>
        <Icon width={width} height={height} view={view}>
          <G strokeWidth={1.75} strokeLinecap="round" strokeLinejoin="round">
            <Path d={APP_NAME_SVG_PATH} y={0.8} stroke="#FF5F93" strokeOpacity={0.45} />
            <Path d={APP_NAME_SVG_PATH} stroke="#FFFFFF" />
          </G>
        </Icon>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  relief: { boxShadow: 'inset 0 -2px 4px #FF6F9E59, inset 0 1px 1px #FFFFFF99' },
});
