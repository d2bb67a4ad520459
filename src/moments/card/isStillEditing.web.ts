import type { BlurEvent, View } from 'react-native';

/**
 * Whether the user continues to write although the text field has lost the focus: the browser
 * window is in the background, or a button of the same bar has the focus.
 */
export function isStillEditing(event: BlurEvent, bar: View | null): boolean {
  // In browsers, React Native's events and views are those of the DOM.
  const { relatedTarget } = event as unknown as FocusEvent;
  const barElement = bar as Node | null;
  const isFocusInBar = barElement?.contains(relatedTarget as Node | null) === true;
  return isFocusInBar || !document.hasFocus();
}
