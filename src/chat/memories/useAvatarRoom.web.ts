import { useKeyboardSpace } from '@/ui/kit';

/** The avatar has this height, and gives it to what is being written while the keyboard is up. */
export function useAvatarRoom(height: number) {
  const isFree = useKeyboardSpace().paddingBottom === 0;
  return { height: isFree ? height : 0, opacity: isFree ? 1 : 0 };
}
