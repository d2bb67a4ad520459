import type { ReactNode } from 'react';
import { FieldScroll } from '@/ui/kit';

interface FormScrollProps {
  /** The height of what floats over the end of the form. */
  foot: number;
  children: ReactNode;
}

/** Cards that pass below the header keep their round corners. */
const FRAME = {
  marginHorizontal: 16,
  borderTopLeftRadius: 24,
  borderTopRightRadius: 24,
  overflow: 'hidden',
} as const;

/** A long form. */
export const FormScroll = ({ foot, children }: FormScrollProps) => (
  <FieldScroll
    showsVerticalScrollIndicator={false}
    style={FRAME}
    contentContainerStyle={{ paddingBottom: foot }}
  >
    {children}
  </FieldScroll>
);
