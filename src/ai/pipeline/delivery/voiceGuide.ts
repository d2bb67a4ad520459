import type { ReplyAction } from '../../reply/replyAction';
import type { VoiceGuideInfo } from '../../reply/uiMessages';

/** The number of the reply from a role with which the chat explains voice messages. */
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
