import type { ReactElement } from 'react';

/** The props that the stack navigator passes to the layout of each screen. */
export interface StackPageProps {
  route: { name: string };
  options: { presentation?: string; animation?: string };
  navigation: { isFocused: () => boolean };
  children: ReactElement;
}
