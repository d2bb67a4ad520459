import { isWeb } from '@/platform/device';

/**
 * Makes screen readers in browsers announce the sender of a message. Phones get no props, because
 * TalkBack (Android) would skip the message's text, and VoiceOver (iOS) ignores the label.
 */
export const getSenderAccessibilityProps = (name?: string) =>
  isWeb ? ({ role: 'group', accessibilityLabel: name } as const) : undefined;
