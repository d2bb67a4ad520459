import { useEffect, useRef, type RefObject } from 'react';

/** Tells work that may outlast its screen or sheet whether that is still open. */
export function useIsOpen(): Readonly<RefObject<boolean>> {
  const isOpen = useRef(true);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);
  return isOpen;
}
