import { StyleSheet, View } from 'react-native';
import type { ThemedFrameProps } from './bubbleFrameProps';
import { WindowGradientFrame } from './WindowGradientFrame';

/** Bubbles that take their colour from where they are in the window; the role's are plain. */
export const DeepSeaGradientFrame = ({ sender, style, children }: ThemedFrameProps) =>
  sender === 'user' ? (
    <WindowGradientFrame style={[styles.box, style]}>{children}</WindowGradientFrame>
  ) : (
    <View style={[styles.box, styles.plain, style]}>{children}</View>
  );

const styles = StyleSheet.create({
  box: {
    flexShrink: 1,
    overflow: 'hidden',
    borderRadius: 24,
    paddingHorizontal: 15,
    paddingVertical: 9,
  },
  // The chat's ground is nearly as bright in the light scheme.
  plain: { backgroundColor: '#F0F0F0', boxShadow: '0 1px 3px #0000001F' },
});
