import type { ReactNode } from 'react';
import { FormScrollView } from '@/ui/kit';

interface RoleFormScrollViewProps {
  /** The height of the save bar, which covers the end of the form. */
  bottomPadding: number;
  children: ReactNode;
}

/**
 * Rounds the top corners of the scroll view like those of its cards. Otherwise, a card that is
 * partly scrolled out of view would have square corners at the top.
 */
const ROUND_CORNERS_STYLE = {
  marginHorizontal: 16,
  borderTopLeftRadius: 24,
  borderTopRightRadius: 24,
  overflow: 'hidden',
} as const;

export const RoleFormScrollView = ({ bottomPadding, children }: RoleFormScrollViewProps) => (
  <FormScrollView
    showsVerticalScrollIndicator={false}
    style={ROUND_CORNERS_STYLE}
    contentContainerStyle={{ paddingBottom: bottomPadding }}
  >
    {children}
  </FormScrollView>
);
