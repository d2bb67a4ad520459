import type { MouseEvent } from 'react';
import type { StackPageProps } from '@/ui/kit/page/stackPageProps';

/** Keeps the wrapper element out of the layout. */
const NO_LAYOUT_BOX = { display: 'contents' };

/**
 * Ignores clicks on a page that another page covers. During the transition to the new page, the
 * second click of a double click still reaches the old page, and would open another page.
 *
 * React also passes clicks in modals of the covered page to this component. These clicks are
 * allowed.
 */
export function CoveredPagePressFilter({ navigation, children }: StackPageProps) {
  const blockIfCovered = (click: MouseEvent) => {
    const isInModal = !click.currentTarget.contains(click.target as Node);
    if (navigation.isFocused() || isInModal) return;
    click.preventDefault();
    click.stopPropagation();
  };
  return (
    <div style={NO_LAYOUT_BOX} onClickCapture={blockIfCovered}>
      {children}
    </div>
  );
}
