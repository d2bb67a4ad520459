import { useEffect } from 'react';
import { AppState } from 'react-native';
import { darkenAtEar } from '@/platform/call-room';
import { callService } from '@/platform/call-service';

/**
 * Turns the screen off while the phone is at the ear or in a pocket, to prevent accidental touches.
 * At all other times, the screen stays on during a call.
 */
export function useScreenOffAtEar(isEnabled: boolean): void {
  useEffect(() => {
    if (!isEnabled) return undefined;
    darkenAtEar(true);
    // Without the call service, the system may suspend the app in the background. The app could
    // then not disable this feature at the end of the call, and the screen would also turn off in
    // other apps. So disable the feature in the background.
    const subscription = AppState.addEventListener('change', (state) =>
      darkenAtEar(state !== 'background' || callService.isAvailable()),
    );
    return () => {
      subscription.remove();
      darkenAtEar(false);
    };
  }, [isEnabled]);
}
