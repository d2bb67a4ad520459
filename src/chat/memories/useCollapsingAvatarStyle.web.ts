import { useKeyboardSpace } from '@/ui/kit';

/**
 * Returns a style that hides the avatar while the keyboard is open, to leave more space for the
 * list.
 */
export function useCollapsingAvatarStyle(height: number) {
  const isKeyboardClosed = useKeyboardSpace().paddingBottom === 0;
  return { height: isKeyboardClosed ? height : 0, opacity: isKeyboardClosed ? 1 : 0 };
}
