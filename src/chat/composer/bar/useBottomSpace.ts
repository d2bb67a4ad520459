import { useSafeAreaInsets } from 'react-native-safe-area-context';

const LEAST_SPACE = 10;

/** The room under the composer. An open keyboard covers the edge that it keeps clear of. */
export function useBottomSpace(isKeyboardOpen: boolean): number {
  const { bottom } = useSafeAreaInsets();
  return isKeyboardOpen ? LEAST_SPACE : Math.max(bottom, LEAST_SPACE);
}
