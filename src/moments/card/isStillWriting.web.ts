import type { BlurEvent, View } from 'react-native';

/**
 * Whether the user continues to write although the text field has lost the focus: the browser
 * window is in the background, or a button of the same bar has the focus.
 */
export function isStillWriting(event: BlurEvent, bar: View | null): boolean {
  const { relatedTarget } = event as unknown as FocusEvent;
  return !document.hasFocus() || !!(bar as Node | null)?.contains(relatedTarget as Node | null);
}
