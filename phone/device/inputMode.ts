import type { Platform } from './reactNative';

/**
 * Simulates what moves a focused field above the keyboard on Android: the system, or the keyboard
 * library while one of its hooks is mounted. When any hook unmounts, the library hands control back
 * to the system too early, even if other hooks are still mounted.
 */
export function simulateInputMode(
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
     * Called when the keyboard opens. Reports a problem if both the system and the app move the
     * window.
     */
    check: () => {
      if (platform === 'ios' || mode === 'resize' || mountedHooks === 0) return;
      onProblem('Both the system and the app move the screen for the keyboard');
    },
  };
}
