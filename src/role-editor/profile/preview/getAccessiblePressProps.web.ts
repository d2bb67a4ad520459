import type { ViewProps } from 'react-native';

/**
 * Returns props that let the keyboard press a view that only has pointer gestures. Clicks without a
 * pointer have `detail` 0.
 */
export const getAccessiblePressProps = (action: () => void): ViewProps =>
  ({
    onClick: ({ detail }: { detail: number }) => {
      if (detail === 0) action();
    },
  }) as ViewProps;
