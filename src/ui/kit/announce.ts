import { AccessibilityInfo } from 'react-native';
import { isIos } from '@/core/app';

/**
 * Has VoiceOver say what has just come, after what it says already. Elsewhere a live region
 * (`aria-live`) is read out by itself.
 */
export function announce(text: string): void {
  if (isIos) AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true });
}
