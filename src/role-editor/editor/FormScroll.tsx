import type { ReactNode } from 'react';
import { FieldScroll } from '@/ui/kit';

interface FormScrollProps {
  /** The height of the save bar, which covers the end of the form. */
  foot: number;
  children: ReactNode;
}

/** Rounds the scroll view like its cards, so that they keep their round corners at its top edge. */
const FRAME = {
  marginHorizontal: 16,
  borderTopLeftRadius: 24,
  borderTopRightRadius: 24,
  overflow: 'hidden',
} as const;

export const FormScroll = ({ foot, children }: FormScrollProps) => (
  <FieldScroll
    showsVerticalScrollIndicator={false}
    style={FRAME}
    contentContainerStyle={{ paddingBottom: foot }}
  >
    {children}
  </FieldScroll>
);
