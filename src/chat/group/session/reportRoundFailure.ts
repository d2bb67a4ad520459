import { AuditRejectError, getFailureMessage, isAuditRejectError } from '@/ai';
import { EMPTY_REPLY_ERROR, UNREADABLE_REPLY_ERROR } from '@/ai/pipeline/run/replyFailure';
import { isRejectedByServer } from '@/core/api';
import { isInsufficientBalanceError, showInsufficientBalance } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import type { OpenChat } from '../../session/OpenChat';
import { deleteFromChat } from '../../session/sending/editMessages';
import { GroupReplyError } from '../director';
import { getExistingGroup } from '../records/changeGroup';
import { refreshGroups } from '../records/refreshGroups';
import { refreshGroupPreview } from './groupPreview';
import { trackRoundFailure } from './groupTracking';
import { EmptyGroupError } from './roundInput';

/** The warning code of moderation for messages that suggest self-harm. */
const SELF_HARM_WARNING = 'self_harm_or_suicidal_ideation';

interface RoundFailure {
  /** The group's id on this device. */
  groupId: string;
  chat: OpenChat;
  error: unknown;
  /** Ids of the user's messages that have got no reply yet. */
  unansweredIds: string[];
  /** Shows an error with a button to try again. */
  showError: (message: string) => void;
  /** Called when a message suggests that the user may harm themselves. */
  onCrisis: () => void;
}

/** Shows the user why a round has failed. Never rejects. */
export async function reportRoundFailure(failure: RoundFailure): Promise<void> {
  const { groupId, error, showError } = failure;
  if (isAuditRejectError(error)) {
    deleteRefusedMessages(failure);
    return;
  }
  if (isInsufficientBalanceError(error)) {
    showInsufficientBalance();
    return;
  }
  if (error instanceof EmptyGroupError) {
    toast.error(i18n.t('群里没有角色了，请在群聊设置中邀请'));
    return;
  }
  const isDismissed = await isDismissedElsewhere(groupId, error);
  if (isDismissed) return;
  trackRoundFailure(groupId, error);
  logger.warning('[group] A round has failed', error instanceof Error ? error.name : undefined);
  showError(getErrorText(error));
}

/** Deletes the user's messages that moderation has refused. */
function deleteRefusedMessages({
  groupId,
  chat,
  error,
  unansweredIds,
  onCrisis,
}: RoundFailure): void {
  if (unansweredIds.length > 0) {
    deleteFromChat(chat.latest, unansweredIds);
    void refreshGroupPreview(groupId, chat);
  }
  const warning = error instanceof AuditRejectError ? error.rejectWarning : undefined;
  if (warning === SELF_HARM_WARNING) onCrisis();
}

/**
 * Whether another device has dismissed the group. In that case the group's screen tells the user
 * and closes.
 */
async function isDismissedElsewhere(groupId: string, error: unknown): Promise<boolean> {
  if (!isRejectedByServer(error, [404, 410])) return false;
  // If the groups cannot be fetched, the caller shows the failure of the round instead.
  await refreshGroups().catch(() => undefined);
  return !getExistingGroup(groupId);
}

function getErrorText(error: unknown): string {
  // Do not show the error's own message, which contains the whole reply of the model.
  if (error instanceof GroupReplyError && error.kind === 'unparsable') {
    return i18n.t(UNREADABLE_REPLY_ERROR);
  }
  return getFailureMessage(error, EMPTY_REPLY_ERROR);
}
