import { AuditRejectError, getFailureMessage, isAuditRejectError } from '@/ai';
import {
  EMPTY_REPLY_ERROR_TEXT,
  UNREADABLE_REPLY_ERROR_TEXT,
} from '@/ai/pipeline/run/replyFailure';
import { isRejectedByServer } from '@/core/api';
import { isInsufficientBalanceError, showInsufficientBalance } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { deleteMessagesFromChat } from '../../session/sending/editMessages';
import { GroupReplyError } from '../director';
import { findExistingGroup } from '../records/updateGroup';
import { refreshGroups } from '../records/refreshGroups';
import { EmptyGroupError } from './getOrFetchMembers';
import { refreshLastGroupMessageInChatList } from './groupPreview';
import { trackGroupReplyFailure } from './groupTracking';
import type { GroupReplyContext } from './types';

const SELF_HARM_WARNING_CODE = 'self_harm_or_suicidal_ideation';

/**
 * Never rejects. Shows the error with a button to try again, except in three cases:
 * - If moderation has refused the request, deletes `possiblyRefusedIds` instead: the user's messages
 *   in the request that moderation has not approved earlier.
 * - If the balance is too low or no member is left, shows the reason without this button, because
 *   trying again would not help.
 * - If the group was deleted on another device, the group's screen closes by itself.
 */
export async function handleGroupReplyFailure(
  { groupId, chat, showError, onCrisis }: GroupReplyContext,
  error: unknown,
  possiblyRefusedIds: string[],
): Promise<void> {
  if (isAuditRejectError(error)) {
    if (possiblyRefusedIds.length > 0) {
      deleteMessagesFromChat(chat, possiblyRefusedIds);
      void refreshLastGroupMessageInChatList(groupId, chat);
    }
    if (isSelfHarmWarning(error)) onCrisis();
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
  const isDeleted = await isGroupDeletedOnServer(groupId, error);
  if (isDeleted) return;
  trackGroupReplyFailure(groupId, error);
  logger.warning('[group] A round has failed', error instanceof Error ? error.name : undefined);
  showError(getErrorText(error));
}

const isSelfHarmWarning = (error: Error): boolean =>
  error instanceof AuditRejectError && error.rejectWarning === SELF_HARM_WARNING_CODE;

/**
 * Returns whether the group was deleted on the server, for example from another device. If so, also
 * removes the group from this device.
 */
async function isGroupDeletedOnServer(groupId: string, error: unknown): Promise<boolean> {
  if (!isRejectedByServer(error, [404, 410])) return false;
  // Load the list of groups again, which removes deleted groups from this device. If this fails,
  // the group stays, and the caller shows the original error.
  await refreshGroups().catch(() => undefined);
  return !findExistingGroup(groupId);
}

function getErrorText(error: unknown): string {
  // Do not show the error's own message, which contains the whole reply of the model.
  if (error instanceof GroupReplyError && error.kind === 'unparsable') {
    return i18n.t(UNREADABLE_REPLY_ERROR_TEXT);
  }
  return getFailureMessage(error, EMPTY_REPLY_ERROR_TEXT);
}
