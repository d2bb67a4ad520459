import { getServerTime } from '@/core/api/serverTime';
import type { LocalMessage } from '@/model';
import { SUPPORT_DISPLAY_MESSAGE_TYPES } from '../prompt/displayedTypes';
import type { RoleAction } from './replyAction';

export interface VoiceSetupHintPlacement {
  shouldShowVoiceGuide: boolean;
  /**
   * The chat shows a hint about voice messages below one message of the reply. This is the index of
   * that message in the reply's list of actions, or null or -1 if there is no hint.
   */
  guideIndex: number | null;
}

/**
 * Creates chat messages from a reply's actions. Leaves out actions that a chat does not show as
 * messages.
 */
export function transformActionsForUiMessages(
  blockedWhenSent: boolean,
  actions: readonly (RoleAction & { messageId: string })[],
  voiceGuide?: VoiceSetupHintPlacement,
  /**
   * The time of the previous message. The new messages get a later time, even if the previous time
   * is in the future because another device's clock is ahead.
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
