import type { RoleAction } from '../../reply/replyAction';
import type { VoiceSetupHintPlacement } from '../../reply/uiMessages';

/** The chat explains voice messages once for each role, below the role's third reply. */
const REPLIES_BEFORE_VOICE_SETUP_HINT = 3;

/**
 * Returns where the chat shows a hint about voice messages, if at all. `interactionCount` is the
 * number of the reply, starting at 1.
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
