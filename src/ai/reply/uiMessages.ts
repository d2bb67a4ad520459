import { getServerTime } from '@/core/api/serverTime';
import type { LocalMessage } from '@/model';
import { SUPPORT_DISPLAY_MESSAGE_TYPES } from '../prompt/displayedTypes';
import type { ReplyAction } from './replyAction';

export interface VoiceGuideInfo {
  shouldShowVoiceGuide: boolean;
  /** The position, among all actions, of the one that the guide stands under. */
  lastShowIndex: number | null;
}

/** Makes chat messages of the actions that a chat can show. */
export function transformActionsForUiMessages(
  blockedWhenSent: boolean,
  actions: readonly (ReplyAction & { messageId: string })[],
  voiceGuide?: VoiceGuideInfo,
  /** The time of what they follow, which may come from a device whose clock is ahead. */
  lastTime = 0,
): LocalMessage[] {
  const now = Math.max(getServerTime(), lastTime + 1);
  return actions
    .map((action, index) => ({
      action,
      showVoiceGuide: !!voiceGuide?.shouldShowVoiceGuide && voiceGuide.lastShowIndex === index,
    }))
    .filter(({ action }) => SUPPORT_DISPLAY_MESSAGE_TYPES.has(action.type))
    .map(({ action, showVoiceGuide }, position) => ({
      id: action.messageId,
      role: 'assistant',
      content: JSON.stringify(action),
      // A millisecond apart, so that the store keeps their order.
      createdAt: now + position,
      syncStatus: 'pending',
      showVoiceGuide,
      blockedWhenSent,
    }));
}
