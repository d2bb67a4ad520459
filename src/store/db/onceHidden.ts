import { AppState } from 'react-native';
import { isWeb } from '@/platform/device';

/**
 * A page is hidden too when it is loaded anew or when its user picks a photo, and whoever is back
 * soon would have to wait. Phones stop the timers of a hidden app, and there it begins at once.
 */
const PAUSE = isWeb ? 60_000 : 0;

/** Does the work while nobody looks at the app, once, unless it is called off before. */
export function onceHidden(work: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const start = () => {
    subscription.remove();
    work();
  };
  const subscription = AppState.addEventListener('change', (state) => {
    clearTimeout(timer);
    if (state !== 'background') return;
    if (PAUSE) timer = setTimeout(start, PAUSE);
    else start();
  });
  return () => {
    clearTimeout(timer);
    subscription.remove();
  };
}
