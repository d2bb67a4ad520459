import { AppState } from 'react-native';

/** Resolves when the user looks at the app, or nobody waits any more. A visible tab counts too. */
export function waitForForeground(signal: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    if (signal.aborted || AppState.currentState === 'active') {
      resolve();
      return;
    }
    const finish = () => {
      subscription.remove();
      signal.removeEventListener('abort', finish);
      resolve();
    };
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'active') finish();
    });
    signal.addEventListener('abort', finish);
  });
}
