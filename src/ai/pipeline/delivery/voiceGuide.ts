import type { ReplyAction } from '../../reply/replyAction';
import type { VoiceGuideInfo } from '../../reply/uiMessages';

/** Number of the role's reply after which the app explains voice messages. */
const VOICE_GUIDE_REPLY_NUMBER = 3;

/**
 * Returns whether the app explains voice messages after this reply, and below which of its actions.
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
