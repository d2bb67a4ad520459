import type { BlurEvent, View } from 'react-native';

/**
 * Always false on phones, because there a text field loses the focus only when the user closes it.
 */
export const isStillEditingComment = (_event: BlurEvent, _bar: View | null): boolean => false;
