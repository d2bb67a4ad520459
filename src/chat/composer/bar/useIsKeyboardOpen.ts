import { useEffect, useState } from 'react';
import { Keyboard } from 'react-native';
import { isIos } from '@/core/app';

const [SHOWN, HIDDEN] = isIos
  ? (['keyboardWillShow', 'keyboardWillHide'] as const)
  : (['keyboardDidShow', 'keyboardDidHide'] as const);

export function useIsKeyboardOpen(): boolean {
  const [isOpen, setIsOpen] = useState(false);
  useEffect(() => {
    const listeners = [
      Keyboard.addListener(SHOWN, () => setIsOpen(true)),
      Keyboard.addListener(HIDDEN, () => setIsOpen(false)),
    ];
    return () => listeners.forEach((listener) => listener.remove());
  }, []);
  return isOpen;
}
