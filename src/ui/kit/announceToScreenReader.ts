import { AccessibilityInfo } from 'react-native';
import { isIos } from '@/core/app';

/**
 * Makes VoiceOver read a text after the text that it is currently reading. Other platforms read
 * live regions (`aria-live`) automatically.
 */
export function announceToScreenReader(text: string): void {
  if (isIos) AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true });
}
