import { StyleSheet, View } from 'react-native';
import type { ThemedFrameProps } from './bubbleFrameProps';
import { isUserWhiteTextTheme, type ImageBubbleThemeKey } from './bubbleThemes';
import { getBubbleSlices } from './getBubbleSlices';
import { NineSliceImage } from './NineSliceImage';

const CORNER_SIZE = { width: 20, height: 20 };

/**
 * Background colours of a bubble until its images have loaded. Themes with white text need a darker
 * colour than themes with dark text.
 */
const PLACEHOLDER_COLORS = { forWhiteText: '#FF9CBE', forDarkText: '#FFFFFF' };

/**
 * A chat bubble made of nine images. In a parent that lays out its children in a row, the bubble is
 * as wide as its content. In other parents, it fills the available width.
 */
export function BubbleSliceFrame({
  id,
  sender,
  style,
  children,
}: ThemedFrameProps & { id: ImageBubbleThemeKey }) {
  const slices = getBubbleSlices(id, sender);
  const isTextWhite = sender === 'user' && isUserWhiteTextTheme(id);
  return (
    <View style={[styles.box, style]}>
      {slices ? (
        <NineSliceImage
          slices={slices}
          cornerSize={CORNER_SIZE}
          overflow={5}
          plain={isTextWhite ? PLACEHOLDER_COLORS.forWhiteText : PLACEHOLDER_COLORS.forDarkText}
        />
      ) : null}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { flexShrink: 1, paddingHorizontal: 14, paddingVertical: 8 },
});
