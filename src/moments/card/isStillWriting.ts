import type { BlurEvent, View } from 'react-native';

/** Whether the field has lost the focus without the user turning away from it; on phones never. */
export const isStillWriting = (_event: BlurEvent, _bar: View | null): boolean => false;
