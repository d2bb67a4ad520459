import { useEffect } from 'react';
import { AppState } from 'react-native';
import { darkenAtEar } from '@/platform/call-room';
import { voiceCallForegroundService } from '@/platform/call-service';

/**
 * Turns the screen off while the phone is at the ear or in a pocket, to prevent accidental touches.
 * At all other times, the screen stays on during a call.
 */
export function useScreenOffWhilePhoneAtEar(isEnabled: boolean): void {
  useEffect(() => {
    if (!isEnabled) return undefined;
    darkenAtEar(true);
    // Without the call service, the system can suspend the app in the background. The app could
    // then not call `darkenAtEar(false)` when the call ends, so call it when the app goes to the
    // background.
    const subscription = AppState.addEventListener('change', (state) =>
      darkenAtEar(state !== 'background' || voiceCallForegroundService.isAvailable()),
    );
    return () => {
      subscription.remove();
      darkenAtEar(false);
    };
  }, [isEnabled]);
}
