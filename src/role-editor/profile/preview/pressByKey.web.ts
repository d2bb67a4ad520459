import type { ViewProps } from 'react-native';

/** For views whose gestures hear pointers only: a click that has none comes from a key. */
export const pressByKey = (action: () => void): ViewProps =>
  ({
    onClick: ({ detail }: { detail: number }) => {
      if (detail === 0) action();
    },
  }) as ViewProps;
