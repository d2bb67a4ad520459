import { useEffect, useState } from 'react';
import { Keyboard } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/core/app';

const LEAST_SPACE = 10;
const [SHOWN, HIDDEN] = isIos
  ? (['keyboardWillShow', 'keyboardWillHide'] as const)
  : (['keyboardDidShow', 'keyboardDidHide'] as const);

/** The room under the composer. An open keyboard covers the edge that it keeps clear of. */
export function useBottomSpace(): number {
  const { bottom } = useSafeAreaInsets();
  const [isKeyboardOpen, setIsKeyboardOpen] = useState(false);
  useEffect(() => {
    const listeners = [
      Keyboard.addListener(SHOWN, () => setIsKeyboardOpen(true)),
      Keyboard.addListener(HIDDEN, () => setIsKeyboardOpen(false)),
    ];
    return () => listeners.forEach((listener) => listener.remove());
  }, []);
  return isKeyboardOpen ? LEAST_SPACE : Math.max(bottom, LEAST_SPACE);
}
