import type { MouseEvent } from 'react';
import type { StackPageProps } from '@/ui/kit/page/stackPageProps';

const NO_BOX = { display: 'contents' };

/**
 * While a new page comes in over this one, the second click of a double click may still meet it, and
 * would open another. Its dialogs stand elsewhere in the document, above all pages.
 */
export function OnlyInFront({ navigation, children }: StackPageProps) {
  const refuse = (click: MouseEvent) => {
    if (navigation.isFocused() || !click.currentTarget.contains(click.target as Node)) return;
    click.preventDefault();
    click.stopPropagation();
  };
  return (
    <div style={NO_BOX} onClickCapture={refuse}>
      {children}
    </div>
  );
}
