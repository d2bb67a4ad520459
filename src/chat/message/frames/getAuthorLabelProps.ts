import { isWeb } from '@/platform/device';

/**
 * Returns props that name the row's author for screen readers, in browsers only. On Android,
 * TalkBack would read the name instead of the row's texts. On iOS, VoiceOver ignores such a label.
 */
export const getAuthorLabelProps = (name?: string) =>
  isWeb ? ({ role: 'group', accessibilityLabel: name } as const) : undefined;
