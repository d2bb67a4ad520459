import { useAndroidBackButton } from '@/ui/kit/navigation/useAndroidBackButton';
import { useDisableSwipeBack } from '@/ui/kit/navigation/useDisableSwipeBack';

interface BackGestureOptions {
  /**
   * Called when the user presses Android's back button while `gestureEnabled` is false. Without
   * this callback, the button does nothing.
   */
  handleBack?: () => void;
  gestureEnabled?: boolean;
}

const ignoreBack = () => undefined;

/** Sets whether the user can leave a screen by swiping back or with Android's back button. */
export function useHandleBackGesture({
  handleBack = ignoreBack,
  gestureEnabled = false,
}: BackGestureOptions): void {
  useDisableSwipeBack(!gestureEnabled);
  useAndroidBackButton(gestureEnabled ? undefined : handleBack);
}
