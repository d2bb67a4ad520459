import type { ViewProps } from 'react-native';

/** Returns props that let screen readers press a view that only has touch gestures. */
export const getAccessiblePressProps = (action: () => void): ViewProps => ({
  accessibilityActions: [{ name: 'activate' }],
  onAccessibilityAction: action,
});
