import { isWeb } from '@/platform/device';

/**
 * Returns props that make screen readers announce the sender of the message. Returns nothing on
 * phones: TalkBack on Android would read only the sender and skip the text, and VoiceOver on iOS
 * ignores the label.
 */
export const getAuthorLabelProps = (name?: string) =>
  isWeb ? ({ role: 'group', accessibilityLabel: name } as const) : undefined;
