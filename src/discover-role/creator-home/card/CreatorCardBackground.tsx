import { Image } from 'expo-image';
import { StyleSheet, View } from 'react-native';
import { Blur, supportsAndroidLiveBlur, useAppWidth } from '@/ui/kit';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';

const SEAL_IMAGES = {
  light: require('../../../../assets/images/creators/creator-seal.png') as number,
  dark: require('../../../../assets/images/creators/creator-seal-dark.png') as number,
};

/** On narrower screens, the card has no seal, because the name needs the space. */
const MIN_SCREEN_WIDTH_FOR_SEAL = 340;

const SEAL_SIZE = 96;
const SEAL_MARGIN = 16;
/** The distance from the card's right edge to the left edge of the seal, in points. */
export const SEAL_WIDTH_WITH_MARGIN = SEAL_MARGIN + SEAL_SIZE;

/**
 * The translucent background of a creator's profile card, with a seal (a round badge) in the top
 * right corner. If a long name covers the seal, the seal is faint, so that the name stays readable.
 */
export function CreatorCardBackground({ isSealCovered }: { isSealCovered: boolean }) {
  const { colorScheme } = useTheme();
  const hasSeal = useAppWidth() >= MIN_SCREEN_WIDTH_FOR_SEAL;
  return (
    <View aria-hidden pointerEvents="none" style={[StyleSheet.absoluteFill, styles.ground]}>
      {supportsAndroidLiveBlur ? (
        <Blur tint={colorScheme} intensity={20} style={StyleSheet.absoluteFill} />
      ) : null}
      <View
        style={[
          StyleSheet.absoluteFill,
          { backgroundColor: FIGMA_COLOR_TOKENS[colorScheme].surfaceUp80 },
        ]}
      />
      {hasSeal ? (
        <Image
          source={SEAL_IMAGES[colorScheme]}
          accessibilityLabel=""
          style={[styles.seal, isSealCovered && { opacity: 0.3 }]}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  ground: { borderRadius: 40, overflow: 'hidden' },
  seal: { position: 'absolute', top: 14, right: SEAL_MARGIN, width: SEAL_SIZE, height: SEAL_SIZE },
});
