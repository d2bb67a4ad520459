import type { BlurEvent, View } from 'react-native';

/**
 * Whether the user is still editing the text although the text field has lost the focus. This is
 * the case if the browser window is in the background, or if a button in the same bar has the
 * focus.
 */
export function shouldIgnoreCommentBlur(event: BlurEvent, bar: View | null): boolean {
  // The casts are safe, because React Native's events and views are DOM objects in browsers.
  const { relatedTarget } = event as unknown as FocusEvent;
  const barElement = bar as Node | null;
  const isFocusInBar = barElement?.contains(relatedTarget as Node | null) === true;
  return isFocusInBar || !document.hasFocus();
}
