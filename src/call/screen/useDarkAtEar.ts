import { useEffect } from 'react';
import { AppState } from 'react-native';
import { darkenAtEar } from '@/platform/call-room';
import { callService } from '@/platform/call-service';

/**
 * A cheek presses buttons, from the first ring on. So does a pocket, for whoever hears through headphones:
 * the screen stays lit for the whole call.
 */
export function useDarkAtEar(isOn: boolean): void {
  useEffect(() => {
    if (!isOn) return undefined;
    darkenAtEar(true);
    // A call that rests behind another app hears of no end, and would darken that one for as long.
    const leaving = AppState.addEventListener('change', (state) =>
      darkenAtEar(state !== 'background' || callService.isThere()),
    );
    return () => {
      leaving.remove();
      darkenAtEar(false);
    };
  }, [isOn]);
}
