import { StyleSheet, View } from 'react-native';
import type { ThemedFrameProps } from './bubbleFrameProps';
import { isUserWhiteTextTheme, type ImagedBubbleTheme } from './bubbleThemes';
import { getBubbleSlices } from './getBubbleSlices';
import { NineSlices } from './NineSlices';

const CORNER = { width: 20, height: 20 };

/** Both let the words on them be read until the pictures are there. */
const PLAIN = { underWhite: '#FF9CBE', underDark: '#FFFFFF' };

/** A bubble made of pictures, as large as its content. Give a row to it, or it fills the width. */
export function BubbleSliceFrame({
  id,
  sender,
  style,
  children,
}: ThemedFrameProps & { id: ImagedBubbleTheme }) {
  const slices = getBubbleSlices(id, sender);
  const isTextWhite = sender === 'user' && isUserWhiteTextTheme(id);
  return (
    <View style={[styles.box, style]}>
      {slices ? (
        <NineSlices
          slices={slices}
          corner={CORNER}
          reach={5}
          plain={isTextWhite ? PLAIN.underWhite : PLAIN.underDark}
        />
      ) : null}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { flexShrink: 1, paddingHorizontal: 14, paddingVertical: 8 },
});
