import { useAndroidBackButton } from '@/ui/kit/navigation/useAndroidBackButton';
import { useDisableSwipeBack } from '@/ui/kit/navigation/useDisableSwipeBack';

interface BackGesture {
  /**
   * Called when the user presses Android's back button while the gesture is off. Without this
   * callback, the button does nothing.
   */
  handleBack?: () => void;
  gestureEnabled?: boolean;
}

const ignoreBack = () => undefined;

/** Turns the swipe back and Android's back button on or off for one screen. */
export function useHandleBackGesture({
  handleBack = ignoreBack,
  gestureEnabled = false,
}: BackGesture): void {
  useDisableSwipeBack(!gestureEnabled);
  useAndroidBackButton(gestureEnabled ? undefined : handleBack);
}
