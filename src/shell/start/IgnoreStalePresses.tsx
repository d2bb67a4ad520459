import type { MouseEvent } from 'react';
import type { StackPageProps } from '@/ui/kit/page/stackPageProps';

/** Keeps the element out of the layout. */
const NO_LAYOUT_BOX = { display: 'contents' };

/**
 * Ignores clicks on a page that another one covers. The second click of a double click still
 * reaches the page while the new one slides in, and would open another page. Clicks in modals of a
 * covered page are allowed. React sends them through this component, although their elements are
 * outside of it.
 */
export function IgnoreStalePresses({ navigation, children }: StackPageProps) {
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
