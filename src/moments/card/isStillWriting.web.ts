import type { BlurEvent, View } from 'react-native';

/** A glance at another window, or a step to the button beside the field, ends no comment. */
export function isStillWriting(event: BlurEvent, bar: View | null): boolean {
  const { relatedTarget } = event as unknown as FocusEvent;
  return !document.hasFocus() || !!(bar as Node | null)?.contains(relatedTarget as Node | null);
}
