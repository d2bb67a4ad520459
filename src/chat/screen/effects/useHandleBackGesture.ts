import { useBackKey } from '@/ui/kit/navigation/useBackKey';
import { useNoSwipeBack } from '@/ui/kit/navigation/useNoSwipeBack';

interface BackGesture {
  /**
   * Handles Android's back button while the gesture is off. By default, the button does nothing.
   */
  handleBack?: () => void;
  gestureEnabled?: boolean;
}

const stay = () => undefined;

/** Turns the swipe back and Android's back button on or off for a screen. */
export function useHandleBackGesture({
  handleBack = stay,
  gestureEnabled = false,
}: BackGesture): void {
  useNoSwipeBack(!gestureEnabled);
  useBackKey(gestureEnabled ? undefined : handleBack);
}
