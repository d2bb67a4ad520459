import type { Platform } from './reactNative';

/**
 * Reports a problem if both Android and the app move the screen for the keyboard. The keyboard
 * library causes this fault when one of its hooks unmounts while another is still mounted.
 */
export function simulateAndroidSoftInputMode(
  platform: Platform,
  appConfig: { android?: { softwareKeyboardLayoutMode?: string } },
  onProblem: (problem: string) => void,
) {
  const defaultMode = appConfig.android?.softwareKeyboardLayoutMode ?? 'resize';
  let mode = defaultMode;
  let mountedHooks = 0;
  return {
    module: {
      setInputMode: () => {
        mountedHooks += 1;
        mode = 'resize';
      },
      setDefaultMode: () => {
        mountedHooks -= 1;
        mode = defaultMode;
      },
    },
    /**
     * Called when the keyboard opens. Reports a problem if the screen would move twice: once by the
     * system, and once by the app.
     */
    check: () => {
      if (platform === 'ios' || mode === 'resize' || mountedHooks === 0) return;
      onProblem('Both the system and the app move the screen for the keyboard');
    },
  };
}
