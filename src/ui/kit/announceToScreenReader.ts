import { AccessibilityInfo } from 'react-native';
import { isIos } from '@/core/app';

/**
 * Lets VoiceOver read a text, after what it is currently reading. Other platforms read live regions
 * (`aria-live`) by themselves.
 */
export function announceToScreenReader(text: string): void {
  if (isIos) AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true });
}
