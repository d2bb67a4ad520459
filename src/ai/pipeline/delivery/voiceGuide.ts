import type { ReplyAction } from '../../reply/replyAction';
import type { VoiceGuideInfo } from '../../reply/uiMessages';

/** The reply after which the user has got to know the role a little. */
const GUIDED_REPLY = 3;

/** Under which action of a reply the user reads that roles can speak. */
export function getVoiceGuideInfo(
  actions: readonly ReplyAction[],
  interactionCount: number,
): VoiceGuideInfo {
  if (interactionCount !== GUIDED_REPLY) {
    return { shouldShowVoiceGuide: false, lastShowIndex: null };
  }
  const lastShowIndex = actions.findLastIndex(({ type }) => type === 'text' || type === 'sticker');
  return { shouldShowVoiceGuide: true, lastShowIndex };
}
