import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { isChatBlocked, toReviewStatus } from '@/roles/contacts';

export interface ChatSendPermission {
  /** The role's status text, which the header shows below the name. */
  subtitle?: string;
  canSendMessages: boolean;
  /** The reason why the user cannot write, or a note that the role will not read new messages. */
  blockedStatusText?: string;
  /**
   * Whether to show that the role was deleted or has failed its review. If the role or the user is
   * blocked, the chat shows the block instead of the failed review.
   */
  isRoleUnavailable: boolean;
}

function getBlockedStatusText(contact: Contact, isBlockedByReview: boolean): string | undefined {
  const { sourceDeleted, blocked, blockedByUser, name } = contact;
  if (sourceDeleted) return i18n.t('该角色已删除');
  if (blocked && blockedByUser) return i18n.t('双方互相拉黑');
  if (blockedByUser) return i18n.t('{{name}}已被你拉黑', { name });
  if (blocked) return i18n.t('你被对方拉黑，但对方仍可看到你发的消息。');
  return isBlockedByReview ? i18n.t('角色审核未通过') : undefined;
}

/**
 * Returns the role's status text for the header. In older records, `status` contains the state of
 * the role's review, which is not shown.
 */
function getStatusText({ sourceDeleted, status }: Contact): string | undefined {
  const statusText = status?.trim();
  if (!statusText || sourceDeleted || toReviewStatus(statusText)) return undefined;
  return statusText;
}

/**
 * Allows writing on a screen that is rendered in advance, so that the composer is rendered, too.
 * Such a screen has no role yet.
 */
export function getChatSendPermission(
  contact?: Contact,
  isHiddenPreloadedScreen = false,
): ChatSendPermission {
  if (!contact && isHiddenPreloadedScreen)
    return { canSendMessages: true, isRoleUnavailable: false };
  if (!contact) {
    return {
      canSendMessages: false,
      isRoleUnavailable: true,
      blockedStatusText: i18n.t('该角色已删除'),
    };
  }
  const { sourceDeleted = false, blocked, blockedByUser = false } = contact;
  const isBlockedByReview = isChatBlocked(contact);
  return {
    subtitle: getStatusText(contact),
    canSendMessages: !sourceDeleted && !blockedByUser && !isBlockedByReview,
    blockedStatusText: getBlockedStatusText(contact, isBlockedByReview),
    isRoleUnavailable: sourceDeleted || (isBlockedByReview && !blocked && !blockedByUser),
  };
}
