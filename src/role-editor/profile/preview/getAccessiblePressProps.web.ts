import type { ViewProps } from 'react-native';

/**
 * Returns props that let the keyboard press a view that only has pointer gestures. A click with
 * `detail` 0 comes from the keyboard instead of a pointer.
 */
export const getAccessiblePressProps = (action: () => void): ViewProps =>
  ({
    onClick: ({ detail }: { detail: number }) => {
      if (detail === 0) action();
    },
  }) as ViewProps;
