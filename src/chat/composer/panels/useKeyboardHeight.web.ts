import { useSharedValue } from 'react-native-reanimated';

/** A browser's keyboard comes and goes at once. */
export const useKeyboardHeight = () => useSharedValue(0);
