import { useBackKey } from '@/ui/kit/navigation/useBackKey';
import { useNoSwipeBack } from '@/ui/kit/navigation/useNoSwipeBack';

interface BackGesture {
  /** What Android's back button does while the gesture is off. Nothing, without it. */
  handleBack?: () => void;
  gestureEnabled?: boolean;
}

const stay = () => undefined;

/** Lets the phone's own ways back lead out of a screen, or keeps them from it. */
export function useHandleBackGesture({
  handleBack = stay,
  gestureEnabled = false,
}: BackGesture): void {
  useNoSwipeBack(!gestureEnabled);
  useBackKey(gestureEnabled ? undefined : handleBack);
}
