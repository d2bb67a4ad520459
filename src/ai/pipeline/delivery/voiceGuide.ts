import type { RoleAction } from '../../reply/replyAction';
import type { VoiceSetupHintPlacement } from '../../reply/uiMessages';

/** The chat explains voice messages once for each role, below the role's third reply. */
const REPLIES_BEFORE_VOICE_SETUP_HINT = 3;

/**
 * Decides whether the chat shows a hint about voice messages with this reply. `guideIndex` is the
 * index of the action below which the hint appears, and `interactionCount` is the number of the
 * reply, starting at 1.
 */
export function getVoiceGuideInfo(
  actions: readonly RoleAction[],
  interactionCount: number,
): VoiceSetupHintPlacement {
  if (interactionCount !== REPLIES_BEFORE_VOICE_SETUP_HINT) {
    return { shouldShowVoiceGuide: false, guideIndex: null };
  }
  const lastShowIndex = actions.findLastIndex(({ type }) => type === 'text' || type === 'sticker');
  return { shouldShowVoiceGuide: true, guideIndex: lastShowIndex };
}
