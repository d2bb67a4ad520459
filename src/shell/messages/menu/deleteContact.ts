import { cleanupDraftPoolData, cleanupPendingEventsData, cleanupRateLimitData } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { API_ERROR_TOAST, showErrorToast } from '@/core/api';
import { runAllDespiteErrors, runInBackground } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { atomStore, momentsAtom, removeImmersiveRoleplayEnabled, setContacts } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact, type MomentItem } from '@/model';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import {
  clearUnread,
  deleteContactToServer,
  getCachedAnnouncements,
  markOfficialAnnouncementsRead,
  removeMemoryListByCid,
} from '@/roles';
import { deleteChat } from '@/session';

/**
 * Deletes the memories, drafts and other data of a role that this device stores separately from the
 * contact and the messages.
 */
export function cleanupContactStorageData(contactId: string, cid?: string): void {
  if (cid) removeMemoryListByCid(cid);
  removeImmersiveRoleplayEnabled(contactId);
  cleanupRateLimitData(contactId);
  cleanupDraftPoolData(contactId);
  cleanupPendingEventsData(contactId);
}

function removeFromMoments(contactId: string): void {
  const isInvolved = ({ userId, comments, likes }: MomentItem) =>
    [userId, ...comments.map((comment) => comment.userId), ...likes].includes(contactId);
  // If nothing changes, do not store the moments again. Even a new empty list would count as a
  // change, and could replace the user's backup.
  if (!atomStore.get(momentsAtom).some(isInvolved)) return;
  atomStore.set(momentsAtom, (moments) =>
    moments
      .filter(({ userId }) => userId !== contactId)
      .map((moment) => ({
        ...moment,
        comments: moment.comments.filter(({ userId }) => userId !== contactId),
        likes: moment.likes.filter((userId) => userId !== contactId),
      })),
  );
}

/**
 * Deletes a role on this device. Its messages are deleted in the background. If that fails, the
 * messages stay in the database until the user signs out, but are not shown. Never throws.
 */
function deleteContactLocally({ id, cid }: Contact): void {
  runAllDespiteErrors(
    [
      () => setContacts((contacts) => contacts.filter((contact) => contact.id !== id)),
      () => clearUnread(id),
      () => runInBackground(deleteChat(id), { module: 'messages', operation: 'deleteChat' }),
      () => removeFromMoments(id),
      () => cleanupContactStorageData(id, cid),
    ],
    { module: 'messages', operation: 'deleteContact' },
  );
}

/** Removes the official assistant from the chat list until the next announcement. */
function hideOfficialAssistant(): void {
  const announcements = getCachedAnnouncements(queryClient) ?? [];
  markOfficialAnnouncementsRead(announcements, { fallbackToNow: true });
  setContacts((contacts) => contacts.filter(({ id }) => id !== OFFICIAL_ASSISTANT_ID));
  clearUnread(OFFICIAL_ASSISTANT_ID);
  toast.success(i18n.t('删除成功'), { id: 'delete-contact' });
}

/**
 * The toast for the progress and the result of the deletion. Has the same id as the toast for
 * failed requests, so that an error replaces the progress.
 */
const DELETION_STATUS_TOAST_OPTIONS = { id: API_ERROR_TOAST.id };

/**
 * Deletes a role on the server and then on this device, and shows the user the result. The official
 * assistant is only hidden from the chat list. Never rejects.
 */
export async function deleteContact(contact: Contact): Promise<void> {
  sensorTrack.click('chat_action_click', {
    content_info: { content: 'delete' },
    page_info: { id: contact.id, title: contact.name, type: 'ROLE' },
  });
  if (contact.id === OFFICIAL_ASSISTANT_ID) {
    hideOfficialAssistant();
    return;
  }
  const signal = getSessionSignal();
  if (contact.serverId) toast.loading(i18n.t('删除中...'), DELETION_STATUS_TOAST_OPTIONS);
  const result = await deleteContactToServer(contact);
  if (signal.aborted) {
    toast.dismiss(DELETION_STATUS_TOAST_OPTIONS.id);
    return;
  }
  if (!result.success && !result.hasDeletedOnServer) {
    // The server still has the role, so keep the role on this device. Otherwise, the next sync
    // would restore it without its messages and memories.
    showErrorToast(result.error, i18n.t('删除失败，请稍后重试'));
    return;
  }
  deleteContactLocally(contact);
  toast.success(i18n.t('删除成功'), DELETION_STATUS_TOAST_OPTIONS);
}

export const deleteContactAfterConfirmation = (contact: Contact): void =>
  showAlert(i18n.t('删除联系人'), i18n.t('确定要删除该联系人吗？'), [
    { text: i18n.t('取消'), style: 'cancel' },
    { text: i18n.t('确定'), style: 'destructive', onPress: () => void deleteContact(contact) },
  ]);
