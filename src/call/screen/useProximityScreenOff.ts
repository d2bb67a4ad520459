import { useEffect } from 'react';
import { AppState } from 'react-native';
import { darkenAtEar } from '@/platform/call-room';
import { callForegroundService } from '@/platform/call-service';

/**
 * Turns the screen off while the phone is at the ear or in a pocket, to prevent accidental touches.
 * At all other times, the screen stays on during a call.
 */
export function useProximityScreenOff(isEnabled: boolean): void {
  useEffect(() => {
    if (!isEnabled) return undefined;
    darkenAtEar(true);
    // In the background, turn this feature off unless the call service keeps the app running.
    // Without the service, the system may suspend the app during the call. The screen would then
    // keep turning off at the ear, even in other apps and after the call.
    const subscription = AppState.addEventListener('change', (state) =>
      darkenAtEar(state !== 'background' || callForegroundService.isAvailable()),
    );
    return () => {
      subscription.remove();
      darkenAtEar(false);
    };
  }, [isEnabled]);
}
