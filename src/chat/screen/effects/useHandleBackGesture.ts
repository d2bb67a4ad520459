import { useAndroidBackButton } from '@/ui/kit/navigation/useAndroidBackButton';
import { useDisableSwipeBack } from '@/ui/kit/navigation/useDisableSwipeBack';

interface BackGesture {
  /**
   * Handles Android's back button while the gesture is off. By default, the button does nothing.
   */
  handleBack?: () => void;
  gestureEnabled?: boolean;
}

const ignoreBack = () => undefined;

/** Turns the swipe back and Android's back button on or off for a screen. */
export function useHandleBackGesture({
  handleBack = ignoreBack,
  gestureEnabled = false,
}: BackGesture): void {
  useDisableSwipeBack(!gestureEnabled);
  useAndroidBackButton(gestureEnabled ? undefined : handleBack);
}
