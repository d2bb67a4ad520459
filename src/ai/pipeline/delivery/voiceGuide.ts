import type { ReplyAction } from '../../reply/replyAction';
import type { VoiceGuideInfo } from '../../reply/uiMessages';

/**
 * The chat explains voice messages together with this reply of a role. The first reply has the
 * number 1.
 */
const VOICE_GUIDE_REPLY_NUMBER = 3;

/**
 * Returns whether the chat explains voice messages with this reply, and the index of the action
 * below which the explanation is shown.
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
