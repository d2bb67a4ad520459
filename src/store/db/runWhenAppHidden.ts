import { AppState } from 'react-native';
import { isWeb } from '@/platform/device';

/**
 * In browsers, users often return soon, for example after picking a photo. On phones, timers do not
 * run in the background, so the work must start immediately.
 */
const MIN_HIDDEN_TIME_MS = isWeb ? 60_000 : 0;

/** Runs the work once, when the app is in the background. Returns a function that cancels it. */
export function runWhenAppHidden(work: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const start = () => {
    subscription.remove();
    work();
  };
  const subscription = AppState.addEventListener('change', (state) => {
    clearTimeout(timer);
    if (state !== 'background') return;
    if (MIN_HIDDEN_TIME_MS > 0) timer = setTimeout(start, MIN_HIDDEN_TIME_MS);
    else start();
  });
  return () => {
    clearTimeout(timer);
    subscription.remove();
  };
}
