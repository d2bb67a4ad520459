import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useKeyboardSpace } from '@/ui/kit';
import { useSparedSpace } from '../../composer/bar/useBottomSpace';

/** Keeps the list and the composer clear of the keyboard. */
export const AvoidingViewChat = ({ children }: { children: ReactNode }) => (
  <View style={[{ flex: 1 }, useKeyboardSpace(useSparedSpace())]}>{children}</View>
);
