import { useEffect, useState } from 'react';
import { Keyboard } from 'react-native';
import { isIos } from '@/core/app';

const [SHOW_EVENT, HIDE_EVENT] = isIos
  ? (['keyboardWillShow', 'keyboardWillHide'] as const)
  : (['keyboardDidShow', 'keyboardDidHide'] as const);

export function useIsKeyboardOpen(): boolean {
  const [isOpen, setIsOpen] = useState(false);
  useEffect(() => {
    const listeners = [
      Keyboard.addListener(SHOW_EVENT, () => setIsOpen(true)),
      Keyboard.addListener(HIDE_EVENT, () => setIsOpen(false)),
    ];
    return () => listeners.forEach((listener) => listener.remove());
  }, []);
  return isOpen;
}
