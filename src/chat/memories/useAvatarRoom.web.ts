import { useKeyboardSpace } from '@/ui/kit';

/**
 * Returns a style that hides the avatar while the keyboard is open, to leave more space for the
 * list.
 */
export function useAvatarRoom(height: number) {
  const isFree = useKeyboardSpace().paddingBottom === 0;
  return { height: isFree ? height : 0, opacity: isFree ? 1 : 0 };
}
