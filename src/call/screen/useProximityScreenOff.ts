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
    // In the background, keep this feature on only if the call service prevents the system from
    // suspending the app. A suspended app could not turn the feature off after the call, so the
    // screen would continue to turn off at the ear.
    const subscription = AppState.addEventListener('change', (state) =>
      darkenAtEar(state !== 'background' || callForegroundService.isAvailable()),
    );
    return () => {
      subscription.remove();
      darkenAtEar(false);
    };
  }, [isEnabled]);
}
