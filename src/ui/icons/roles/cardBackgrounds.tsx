import { useId, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { LinearGradient, Path, Rect, Stop } from 'react-native-svg';
import { useTheme } from '../../theme';
import { SvgDefinitions } from '../art/SvgDefinitions';

interface CardBackgroundProps {
  height: number;
  colors: readonly [string, string, ...string[]];
  /**
   * The SVG shapes of the drawing, which is 358 units wide. On narrow screens, its left part is cut
   * off.
   */
  children: ReactNode;
}

/** Fills the parent with a decorative drawing, behind the parent's other children. */
function CardBackground({ height, colors, children }: CardBackgroundProps) {
  const id = useId();
  return (
    <View pointerEvents="none" style={styles.ground}>
      <Svg
        aria-hidden
        width="100%"
        height="100%"
        viewBox={`0 0 358 ${height}`}
        preserveAspectRatio="xMaxYMid slice"
      >
        <SvgDefinitions>
          <LinearGradient id={id} x1={0} y1={0} x2={1} y2={height > 100 ? 1 : 0.3}>
            {colors.map((color, at) => (
              <Stop key={color} offset={at / (colors.length - 1)} stopColor={color} />
            ))}
          </LinearGradient>
        </SvgDefinitions>
        <Rect width={358} height={height} fill={`url(#${id})`} />
        {children}
      </Svg>
    </View>
  );
}

const petal = 'M0 20C-13 12-16-4-7-15-4-18.5-1.5-17 0-14 1.5-17 4-18.5 7-15 16-4 13 12 0 20z';

const CARD_COLORS = {
  light: {
    ground: ['#FFF0F4', '#FFE9F0'],
    hills: ['#FFE0EA', '#FFD3E1'],
    petals: ['#FFB4CD', '#FFC7DB'],
  },
  dark: {
    ground: ['#2A2527', '#33272C'],
    hills: ['#3A2B31', '#46323A'],
    petals: ['#7A5361', '#5C414C'],
  },
} as const;

/** Background of the role's card in the chat settings: two hills and a few petals. */
export function RoleCardBackground() {
  const { ground, hills, petals } = CARD_COLORS[useTheme().colorScheme];
  return (
    <CardBackground height={172} colors={ground}>
      <Path d="M196 172c-6-58 34-76 78-84s70-40 84-88V172z" fill={hills[0]} />
      <Path d="M262 172c0-36 26-50 54-56s36-20 42-38v94z" fill={hills[1]} />
      <Path d={petal} fill={petals[0]} transform="translate(292 42) rotate(24) scale(0.95)" />
      <Path d={petal} fill={petals[1]} transform="translate(330 84) rotate(-30) scale(0.6)" />
      <Path d={petal} fill={petals[1]} transform="translate(252 28) rotate(70) scale(0.45)" />
      <Path d={petal} fill={petals[1]} transform="translate(322 22) rotate(-8) scale(0.36)" />
    </CardBackground>
  );
}

/**
 * Background of the member list in a group's settings: two hills, with petals if the card is tall.
 */
export function GroupMembersBackground({ isTall }: { isTall: boolean }) {
  const { ground, hills, petals } = CARD_COLORS[useTheme().colorScheme];
  const height = isTall ? 212 : 124;
  return (
    <CardBackground height={height} colors={ground}>
      <Path d={`M178 ${height}c-4-52 40-66 84-76s76-44 96-96V${height}z`} fill={hills[0]} />
      <Path d={`M262 ${height}c0-34 24-46 50-52s38-22 46-42v94z`} fill={hills[1]} />
      {isTall ? (
        <>
          <Path d={petal} fill={petals[0]} transform="translate(336 30) rotate(24) scale(0.72)" />
          <Path d={petal} fill={petals[1]} transform="translate(22 186) rotate(-38) scale(0.5)" />
          <Path d={petal} fill={petals[1]} transform="translate(314 12) rotate(70) scale(0.3)" />
          <Path d={petal} fill={petals[1]} transform="translate(344 190) rotate(-24) scale(0.42)" />
        </>
      ) : null}
    </CardBackground>
  );
}

/** Returns the SVG path of a sound wave: one vertical bar for each height, around a middle line. */
const getWavePath = (heights: number[], x: number, middle: number) =>
  heights.map((height, at) => `M${x + at * 5.2} ${middle - height / 2}v${height}`).join('');

const WAVE_HEIGHTS = [0, 0, 6, 9, 27, 13, 0, 12, 4, 29, 32, 7, 8, 16, 9, 31, 17, 3, 11, 6, 9, 6, 0];

interface WaveBackgroundProps {
  /** Whether to hide the sound wave. On narrow screens, the wave would be behind the text. */
  hidesWave?: boolean;
}

export const GenerateVoiceBackground = ({ hidesWave = false }: WaveBackgroundProps) => (
  <CardBackground height={72} colors={['#FFB07C', '#FF7FA8', '#A97BE8']}>
    <Path
      d="M0 50c40-34 76-34 120-8s88 20 126-8 76-22 112-6v44H0z"
      fill="#ffffff"
      fillOpacity={0.14}
    />
    <Path
      d="M0 62c48-26 96-20 140-4s92 8 130-12 62-14 88-6v32H0z"
      fill="#ffffff"
      fillOpacity={0.14}
    />
    {hidesWave ? null : (
      <Path
        d={getWavePath(WAVE_HEIGHTS, 68, 36)}
        stroke="#ffffff"
        strokeOpacity={0.6}
        strokeWidth={2.6}
        strokeLinecap="round"
      />
    )}
  </CardBackground>
);

const VOICE_ROW_COLORS = {
  light: { chosen: ['#FFE3EB', '#FFD6E3', '#FFC7DB'], other: ['#FFFFFF', '#FFFFFF', '#F1F1F1'] },
  dark: { chosen: ['#372A2E', '#46323A', '#7A5361'], other: ['#232323', '#232323', '#333333'] },
} as const;

/** Background of a row with one of the user's own voices. */
export function VoiceRowBackground({
  isChosen,
  hidesWave = false,
}: WaveBackgroundProps & { isChosen: boolean }) {
  const [from, to, wave] = VOICE_ROW_COLORS[useTheme().colorScheme][isChosen ? 'chosen' : 'other'];
  return (
    <CardBackground height={64} colors={[from, to]}>
      {hidesWave ? null : (
        <Path
          d={getWavePath(WAVE_HEIGHTS.slice(2, 21), 212, 32)}
          stroke={wave}
          strokeWidth={2.6}
          strokeLinecap="round"
        />
      )}
    </CardBackground>
  );
}

const styles = StyleSheet.create({ ground: { position: 'absolute', inset: 0 } });
