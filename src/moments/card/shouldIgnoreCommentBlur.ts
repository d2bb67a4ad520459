import type { BlurEvent, View } from 'react-native';

/**
 * Whether the user is still editing a comment although the text field has lost the focus. Always
 * false on phones, where the field keeps the focus during editing.
 */
export const shouldIgnoreCommentBlur = (_event: BlurEvent, _bar: View | null): boolean => false;
