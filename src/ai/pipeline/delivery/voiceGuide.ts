import type { ReplyAction } from '../../reply/replyAction';
import type { VoiceGuideInfo } from '../../reply/uiMessages';

/**
 * The number of the reply with which the chat explains voice messages, counted from 1 for each
 * role.
 */
const VOICE_GUIDE_REPLY_NUMBER = 3;

/**
 * Returns whether the chat explains voice messages below this reply, and the index of the action
 * after which the explanation appears.
 */
export function getVoiceGuideInfo(
  actions: readonly ReplyAction[],
  interactionCount: number,
): VoiceGuideInfo {
  if (interactionCount !== VOICE_GUIDE_REPLY_NUMBER) {
    return { shouldShowVoiceGuide: false, guideIndex: null };
  }
  const lastShowIndex = actions.findLastIndex(({ type }) => type === 'text' || type === 'sticker');
  return { shouldShowVoiceGuide: true, guideIndex: lastShowIndex };
}
