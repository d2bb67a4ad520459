import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import { getUserId, profileQuery } from '@/core/profile';
import { queryClient } from '@/core/query';
import { getCidByChatId } from '@/core/state';
import type { Contact, FavoriteItem, LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import { toggleFavoriteAsync } from '@/store/favorites';
import { SyncService } from '@/store/sync';
import { useMessageContext } from '../MessageContext';
import { useThrottledCallback } from './useThrottledCallback';

type Favorite = Omit<FavoriteItem, 'id'>;

/**
 * The content of a favourite. `duration`, `audioUrl` and `voiceId` are needed to play a voice
 * message on the favourites screen.
 */
type FavoriteContent = Pick<Favorite, 'type' | 'content' | 'duration' | 'audioUrl' | 'voiceId'>;

const MIN_MS_BETWEEN_TOGGLES = 1000;
const FAVORITE_TOAST = { id: 'favorite' };
const REFUSAL_TEXTS = { too_long: '消息内容过长，暂不支持收藏' };

function createFavorite(
  message: LocalMessage,
  contact: Contact | undefined,
  favoriteContent: FavoriteContent,
): Favorite {
  const isFromUser = message.role === 'user';
  // Read the profile from the cache, so that message rows do not re-render whenever the profile
  // changes.
  const profile = queryClient.getQueryData(profileQuery.queryKey);
  const senderAvatar = isFromUser ? profile?.avatar : contact?.avatar;
  return {
    messageId: message.id,
    createdAt: message.createdAt,
    role: isFromUser ? 'user' : 'assistant',
    senderId: isFromUser ? profile?.id || getUserId() : contact?.id,
    // `contactName` identifies the chat, but `contactAvatar` is the avatar of the sender.
    contactName: contact?.name,
    contactAvatar: typeof senderAvatar === 'string' ? senderAvatar : undefined,
    cid: contact && getCidByChatId(contact.id),
    ...favoriteContent,
  };
}

/**
 * Adds a message to the favourites, or removes it if it is already a favourite. Shows a loading
 * toast until the result is known, and then the result. Never rejects.
 */
async function toggleFavorite(
  message: LocalMessage,
  contact: Contact | undefined,
  favoriteContent: FavoriteContent,
): Promise<void> {
  const favorite = createFavorite(message, contact, favoriteContent);
  toast.loading(i18n.t('加载中...'), FAVORITE_TOAST);
  try {
    // Upload the message first, because the server refuses favourites of unknown messages. If the
    // upload fails, the request of `toggleFavoriteAsync` fails, too.
    if (contact?.id && message.syncStatus === 'pending') {
      await SyncService.syncMessage(contact.id, message);
    }
    const result = await toggleFavoriteAsync(favorite);
    if (result.success) {
      toast.success(i18n.t(result.isFavorited ? '已收藏' : '已取消收藏'), FAVORITE_TOAST);
    } else {
      toast.error(i18n.t(REFUSAL_TEXTS[result.reason]), FAVORITE_TOAST);
    }
  } catch (error) {
    toast.dismiss(FAVORITE_TOAST.id);
    showErrorToast(error, i18n.t('收藏失败'));
  }
}

/**
 * Returns a function that adds the row's message to the favourites, or removes the message from
 * them. If the user presses twice within a second, the second press takes effect at the end of that
 * second. If the first request is still in flight then, `toggleFavoriteAsync` waits for its end.
 */
export function useFavoriteToggle(favoriteContent: FavoriteContent): () => void {
  const { message, contact } = useMessageContext();
  const toggle = useThrottledCallback(toggleFavorite, MIN_MS_BETWEEN_TOGGLES);
  return () => toggle(message, contact, favoriteContent);
}
