import { isWeb } from '@/platform/device';

/**
 * Says in browsers who speaks in a row. TalkBack would say the name in place of all in the row that
 * cannot be pressed, and VoiceOver passes it by.
 */
export const nameSpeaker = (name?: string) =>
  isWeb ? ({ role: 'group', accessibilityLabel: name } as const) : undefined;
