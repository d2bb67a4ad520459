import { useEffect } from 'react';
import { AppState } from 'react-native';
import { darkenAtEar } from '@/platform/call-room';
import { callService } from '@/platform/call-service';

/**
 * Turns the screen off while the phone is at the ear or in a pocket, to prevent accidental touches.
 * Calls keep the screen on otherwise.
 */
export function useScreenOffAtEar(isEnabled: boolean): void {
  useEffect(() => {
    if (!isEnabled) return undefined;
    darkenAtEar(true);
    // Without the call service, the system may suspend the app in the background. The app could
    // then not turn this off at the end of the call, and the screen would also turn off in other
    // apps.
    const subscription = AppState.addEventListener('change', (state) =>
      darkenAtEar(state !== 'background' || callService.isAvailable()),
    );
    return () => {
      subscription.remove();
      darkenAtEar(false);
    };
  }, [isEnabled]);
}
