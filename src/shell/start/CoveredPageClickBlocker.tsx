import type { MouseEvent } from 'react';
import type { StackPageProps } from '@/ui/kit/page/stackPageProps';

/**
 * `display: contents` keeps the wrapper element out of the page's layout. The wrapper still
 * receives the clicks on its children.
 */
const NO_LAYOUT_BOX = { display: 'contents' };

/**
 * Ignores clicks on a page that another page covers. Otherwise, a double click could open two
 * pages, because the second click still reaches the old page. Clicks in modals of the covered page
 * are allowed.
 */
export function CoveredPageClickBlocker({ navigation, children }: StackPageProps) {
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
