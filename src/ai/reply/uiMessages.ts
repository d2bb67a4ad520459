import { getServerTime } from '@/core/api/serverTime';
import type { LocalMessage } from '@/model';
import { SUPPORT_DISPLAY_MESSAGE_TYPES } from '../prompt/displayedTypes';
import type { ReplyAction } from './replyAction';

export interface VoiceGuideInfo {
  shouldShowVoiceGuide: boolean;
  /**
   * The index of the action below which the chat explains voice messages, or null if the chat shows
   * no explanation.
   */
  guideIndex: number | null;
}

/**
 * Creates chat messages from a reply's actions. Leaves out actions that a chat does not show as
 * messages.
 */
export function transformActionsForUiMessages(
  blockedWhenSent: boolean,
  actions: readonly (ReplyAction & { messageId: string })[],
  voiceGuide?: VoiceGuideInfo,
  /**
   * The time of the previous message. It can be in the future if it comes from a device whose clock
   * is ahead.
   */
  lastTime = 0,
): LocalMessage[] {
  const now = Math.max(getServerTime(), lastTime + 1);
  return actions
    .map((action, index) => ({
      action,
      showVoiceGuide: !!voiceGuide?.shouldShowVoiceGuide && voiceGuide.guideIndex === index,
    }))
    .filter(({ action }) => SUPPORT_DISPLAY_MESSAGE_TYPES.has(action.type))
    .map(({ action, showVoiceGuide }, position) => ({
      id: action.messageId,
      role: 'assistant',
      content: JSON.stringify(action),
      // Give each message a different time, so that the database keeps the order.
      createdAt: now + position,
      syncStatus: 'pending',
      showVoiceGuide,
      blockedWhenSent,
    }));
}
