import type { ReplyAction } from '../../reply/replyAction';
import type { VoiceGuideInfo } from '../../reply/uiMessages';

/**
 * The number of the reply below which the chat explains voice messages. Each role's replies are
 * counted from 1.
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
