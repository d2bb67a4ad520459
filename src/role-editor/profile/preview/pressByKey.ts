import type { ViewProps } from 'react-native';

/** Lets screen readers press a view that only has touch gestures. */
export const pressByKey = (action: () => void): ViewProps => ({
  accessibilityActions: [{ name: 'activate' }],
  onAccessibilityAction: action,
});
