import { isWeb } from '@/platform/device';

/**
 * Returns props that make screen readers in browsers announce the sender of the message. Returns
 * nothing on phones, where TalkBack (Android) would skip the text of the message, and VoiceOver
 * (iOS) ignores the label.
 */
export const getSenderAccessibilityProps = (name?: string) =>
  isWeb ? ({ role: 'group', accessibilityLabel: name } as const) : undefined;
