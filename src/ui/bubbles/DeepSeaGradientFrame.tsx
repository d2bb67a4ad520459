import { StyleSheet, View } from 'react-native';
import type { ThemedFrameProps } from './bubbleFrameProps';
import { DeepSeaGradientBox } from './DeepSeaGradientBox';

/**
 * The frame of a chat bubble in the deep-sea theme. The user's bubbles show parts of one gradient
 * that covers the whole window. The role's bubbles have a plain colour.
 */
export const DeepSeaGradientFrame = ({ sender, style, children }: ThemedFrameProps) =>
  sender === 'user' ? (
    <DeepSeaGradientBox style={[styles.box, style]}>{children}</DeepSeaGradientBox>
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
  // In the light scheme, the chat's background is nearly as bright as this bubble, so add a shadow.
  plain: { backgroundColor: '#F0F0F0', boxShadow: '0 1px 3px #0000001F' },
});
