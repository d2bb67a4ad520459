import { router } from 'expo-router';
import type { Contact } from '@/model';
import { consumeUnread } from '@/roles/unread/unreadCounts';
import { getLoaded } from '../later/later';

/** The chat that was pressed and is not open yet. */
let pressed: string | undefined;

/** Opens a chat with its newest messages in view. */
export async function openChat({ id }: Contact): Promise<void> {
  if (pressed === id) return;
  pressed = id;
  await getLoaded()?.readFirstPage(id);
  // Another chat was pressed meanwhile.
  if (pressed !== id) return;
  pressed = undefined;
  consumeUnread(id);
  router.push({ pathname: '/chat', params: { id } });
}
