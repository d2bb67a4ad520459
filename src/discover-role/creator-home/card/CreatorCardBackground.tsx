import { Image } from 'expo-image';
import { StyleSheet, View } from 'react-native';
import { Blur, supportsAndroidLiveBlur, useAppWidth } from '@/ui/kit';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';

const CREATOR_BADGE_IMAGES = {
  light: require('../../../../assets/images/creators/creator-seal.png') as number,
  dark: require('../../../../assets/images/creators/creator-seal-dark.png') as number,
};

/**
 * The min screen width at which the card shows the creator's badge, an image of a seal. On narrower
 * screens, the name needs the space.
 */
const MIN_SCREEN_WIDTH_FOR_BADGE = 340;

/**
 * The translucent background of a creator's profile card, with a seal image in the corner. If a
 * long name is in front of the seal, the seal is faint, so that the name stays readable.
 */
export function CreatorCardBackground({
  isSealCovered: isBadgeCovered,
}: {
  isSealCovered: boolean;
}) {
  const { colorScheme } = useTheme();
  const hasSeal = useAppWidth() >= MIN_SCREEN_WIDTH_FOR_BADGE;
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
          source={CREATOR_BADGE_IMAGES[colorScheme]}
          accessibilityLabel=""
          style={[styles.seal, isBadgeCovered && { opacity: 0.3 }]}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  ground: { borderRadius: 40, overflow: 'hidden' },
  seal: { position: 'absolute', top: 14, right: 16, width: 96, height: 96 },
});
