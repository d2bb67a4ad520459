import type { Platform } from './reactNative';

/**
 * Who moves a field out of the keyboard's way on Android. The keyboard's library takes it over while
 * one of its hooks is in use, and any hook that goes gives it back, whoever else needs it still.
 */
export function createInputMode(
  platform: Platform,
  appConfig: { android?: { softwareKeyboardLayoutMode?: string } },
  onProblem: (problem: string) => void,
) {
  const own = appConfig.android?.softwareKeyboardLayoutMode ?? 'resize';
  let mode = own;
  let hooks = 0;
  return {
    module: {
      setInputMode: () => {
        hooks += 1;
        mode = 'resize';
      },
      setDefaultMode: () => {
        hooks -= 1;
        mode = own;
      },
    },
    /** The keyboard comes. */
    check: () => {
      if (platform === 'ios' || mode === 'resize' || hooks === 0) return;
      onProblem('The system moves the window for the keyboard, and so does the app');
    },
  };
}
