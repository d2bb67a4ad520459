import { useFocusEffect } from 'expo-router';
import { useCallback, useRef, type RefObject } from 'react';
import { useTranslation } from 'react-i18next';
import { queryClient, queryKeys } from '@/core/query';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { isRoleEditBlocked, pickBotRuntimeFields, resolveBotDetailId } from '@/roles/contacts';

/** What is known of the role's bot already; nothing is asked for it. */
const readRuntime = (botId?: string): Partial<Contact> =>
  pickBotRuntimeFields(
    (botId && queryClient.getQueryData<Contact>([queryKeys.botDetail, botId])) || {},
  );

function isBlocked(role: Contact): boolean {
  const detailId = resolveBotDetailId(role);
  return isRoleEditBlocked({
    ...role,
    ...(detailId !== role.serverId && readRuntime(detailId)),
    ...readRuntime(role.serverId),
  });
}

/**
 * Leaves the editor when the role is deleted, or may not be changed any more, once. While another
 * screen covers it, that waits: leaving would close the other one. A save that is about to change
 * the role itself sets `isOver` before that.
 */
export function useExitChecks(
  role: Contact | undefined,
  leave: () => void,
  isOver: Readonly<RefObject<boolean>>,
): void {
  const { t } = useTranslation();
  const hasLeft = useRef(false);

  useFocusEffect(
    useCallback(() => {
      if (!role || isOver.current || hasLeft.current) return;
      const exit = (message: string, id: string) => {
        hasLeft.current = true;
        toast(message, { id });
        leave();
      };
      if (role.sourceDeleted) exit(t('该角色已删除'), 'role-deleted');
      else if (isBlocked(role)) exit(t('该角色正在审核中，无法修改'), 'role-edit-blocked');
    }, [role, isOver, leave, t]),
  );
}
