import { useKeyboardPadding } from '@/ui/kit';

/**
 * Returns a style that hides the avatar while the keyboard is open, so that the list has more
 * space.
 */
export function useCollapsingAvatarStyle(height: number) {
  const isKeyboardClosed = useKeyboardPadding().paddingBottom === 0;
  return { height: isKeyboardClosed ? height : 0, opacity: isKeyboardClosed ? 1 : 0 };
}
