import { useEffect } from 'react';
import { darkenAtEar } from '@/platform/call-room';

/**
 * A cheek presses buttons, from the first ring on. So does a pocket, for whoever hears through headphones:
 * the screen stays lit for the whole call.
 */
export function useDarkAtEar(isOn: boolean): void {
  useEffect(() => {
    if (!isOn) return undefined;
    darkenAtEar(true);
    return () => darkenAtEar(false);
  }, [isOn]);
}
