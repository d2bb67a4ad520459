import type { ReplyAction } from '../../reply/replyAction';
import type { VoiceGuideInfo } from '../../reply/uiMessages';

/** The app explains voice messages after this number of replies from a role. */
const VOICE_GUIDE_REPLY_NUMBER = 3;

/**
 * Returns whether the chat explains voice messages after this reply, and below which of the
 * actions.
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
