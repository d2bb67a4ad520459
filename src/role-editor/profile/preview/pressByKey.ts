import type { ViewProps } from 'react-native';

/** For views whose gestures hear fingers only: screen readers press them too. */
export const pressByKey = (action: () => void): ViewProps => ({
  accessibilityActions: [{ name: 'activate' }],
  onAccessibilityAction: action,
});
