import type { ReactElement } from 'react';

/** What the navigator says of the page around which this stands. */
export interface StackPageProps {
  route: { name: string };
  options: { presentation?: string; animation?: string };
  navigation: { isFocused: () => boolean };
  children: ReactElement;
}
