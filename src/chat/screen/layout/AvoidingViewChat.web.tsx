import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useKeyboardPadding } from '@/ui/kit';
import { useComposerPaddingBehindKeyboard } from '../../composer/bar/useComposerBottomPadding';

/** Keeps the list and the composer above the keyboard. */
export const AvoidingViewChat = ({ children }: { children: ReactNode }) => (
  <View style={[{ flex: 1 }, useKeyboardPadding(useComposerPaddingBehindKeyboard())]}>
    {children}
  </View>
);
