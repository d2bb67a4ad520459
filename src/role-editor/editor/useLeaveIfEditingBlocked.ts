import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { addCachedReviewStatus, isRoleEditBlocked } from '@/roles/contacts';

function getEditingBlockReason(role: Contact): 'deleted' | 'inReview' | undefined {
  if (role.sourceDeleted) return 'deleted';
  return isRoleEditBlocked(addCachedReviewStatus(role)) ? 'inReview' : undefined;
}

const EDITING_BLOCKED_TOASTS = {
  deleted: { text: '该角色已删除', id: 'role-deleted' },
  inReview: { text: '该角色正在审核中，无法修改', id: 'role-edit-blocked' },
};

/**
 * Leaves the editor if the role was deleted or may no longer be edited. Waits while another screen
 * covers the editor, because leaving would close that screen instead.
 */
export function useLeaveIfEditingBlocked(role: Contact | undefined, leave: () => void): void {
  const { t } = useTranslation();
  const hasLeft = useRef(false);

  useFocusEffect(
    useCallback(() => {
      if (!role || hasLeft.current) return;
      const reason = getEditingBlockReason(role);
      if (!reason) return;
      hasLeft.current = true;
      const { text, id } = EDITING_BLOCKED_TOASTS[reason];
      toast(t(text), { id });
      leave();
    }, [role, leave, t]),
  );
}
