import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle } from 'react-native-reanimated';
import { useBackdropPress } from './useBackdropPress';

interface SheetBackdropProps {
  style: AnimatedStyle<ViewStyle>;
  /** Undefined if the user cannot close the sheet. */
  onPress: (() => void) | undefined;
}

export function SheetBackdrop({ style, onPress }: SheetBackdropProps) {
  const { t } = useTranslation();
  const handlePress = useBackdropPress(onPress);
  return (
    <Animated.View style={[StyleSheet.absoluteFill, styles.backdrop, style]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('关闭')}
        disabled={!onPress}
        tabIndex={-1}
        onPress={handlePress}
        style={styles.pressArea}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  backdrop: { backgroundColor: 'rgba(0, 0, 0, 0.5)' },
  pressArea: { flex: 1 },
});
