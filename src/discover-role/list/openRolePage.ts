import { router } from 'expo-router';
import { sensorTrack } from '@/core/analytics';
import { queryClient, queryKeys } from '@/core/query';
import { getContacts } from '@/core/state';
import type { BotRecord } from '@/roles';
import { findLinkedContact } from '../detail/findContact';

/**
 * Opens the page of a role in the list. Until the role is loaded, the page shows the data from the
 * list.
 */
export function openRolePage(bot: BotRecord): void {
  const { id, templateId } = bot;
  if (!id) return;
  queryClient.setQueryData([queryKeys.creatorRoleDetail, id], bot);
  const linked = findLinkedContact(getContacts(), bot);
  sensorTrack.click('content_click', {
    content_info: { id: templateId || id, type: 'TEMPLATE' },
    content_add_info: linked ? { id: linked.id, type: 'ROLE' } : undefined,
  });
  router.push({
    pathname: '/discover-role/creator-detail',
    params: { botId: id, templateId: templateId || undefined, from: 'discover-role' },
  });
}
