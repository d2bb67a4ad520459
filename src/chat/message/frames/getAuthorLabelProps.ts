import { isWeb } from '@/platform/device';

/**
 * Returns props that tell screen readers who has written the row. Only in browsers: TalkBack on
 * Android would read the name instead of the row's texts, and VoiceOver on iOS ignores the label.
 */
export const getAuthorLabelProps = (name?: string) =>
  isWeb ? ({ role: 'group', accessibilityLabel: name } as const) : undefined;
