import type { ReactNode } from 'react';

export interface FormScrollProps {
  /** The height of what floats over the end of the form. */
  foot: number;
  children: ReactNode;
}

/** Cards that pass below the header keep their round corners. */
export const FORM_FRAME = {
  marginHorizontal: 16,
  borderTopLeftRadius: 24,
  borderTopRightRadius: 24,
  overflow: 'hidden',
} as const;
