import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useKeyboardSpace } from '@/ui/kit';
import { useKeyboardOverlap } from '../../composer/bar/useComposerBottomPadding';

/** Keeps the list and the composer above the keyboard. */
export const AvoidingViewChat = ({ children }: { children: ReactNode }) => (
  <View style={[{ flex: 1 }, useKeyboardSpace(useKeyboardOverlap())]}>{children}</View>
);
