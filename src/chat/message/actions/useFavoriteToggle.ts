import { useEffect, useRef } from 'react';
import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { queryClient, queryKeys } from '@/core/query';
import { getCidByChatId } from '@/core/state';
import type { Contact, FavoriteItem, LocalMessage, UserProfile } from '@/model';
import { toast } from '@/platform/toast';
import { toggleFavoriteAsync } from '@/store/favorites';
import { SyncService } from '@/store/sync';
import { useMessageContext } from '../MessageContext';
import { throttle } from './throttle';

type Favorite = Omit<FavoriteItem, 'id'>;

/** What is kept, with what is needed to hear it later if it is a voice. */
type FavoriteContent = Pick<Favorite, 'type' | 'content' | 'duration' | 'audioUrl' | 'voiceId'>;

const PAUSE_MS = 1000;
const TOAST = { id: 'favorite' };

function getSender({ role }: LocalMessage, contact?: Contact) {
  if (role === 'assistant') return { senderId: contact?.id, avatar: contact?.avatar };
  // Asked for when it is needed: a row should not follow the whole profile for it.
  const profile = queryClient.getQueryData<UserProfile>([queryKeys.profile]);
  return { senderId: profile?.id || getUserId(), avatar: profile?.avatar };
}

function toFavorite(
  message: LocalMessage,
  contact: Contact | undefined,
  told: FavoriteContent,
): Favorite {
  const { senderId, avatar } = getSender(message, contact);
  return {
    messageId: message.id,
    createdAt: message.createdAt,
    role: message.role === 'user' ? 'user' : 'assistant',
    senderId,
    contactName: contact?.name,
    contactAvatar: typeof avatar === 'string' ? avatar : undefined,
    cid: contact && getCidByChatId(contact.id),
    ...told,
  };
}

async function toggleFavorite(
  favorite: Favorite,
  message: LocalMessage,
  chatId?: string,
): Promise<void> {
  toast.loading(i18n.t('加载中...'), TOAST);
  try {
    // The server marks only what it has, and a new message may still be on its way there.
    if (chatId && message.syncStatus === 'pending') await SyncService.syncMessage(chatId, message);
    const { success, isFavorited, reason } = await toggleFavoriteAsync(favorite);
    if (reason === 'too_long') toast.error(i18n.t('消息内容过长，暂不支持收藏'), TOAST);
    else if (success) toast.success(i18n.t(isFavorited ? '已收藏' : '已取消收藏'), TOAST);
  } catch (error) {
    toast.dismiss(TOAST.id);
    showErrorToast(error, i18n.t('收藏失败'));
  }
}

/** Keeps the row's message among the favorites, or takes it out of them. */
export function useFavoriteToggle(
  type: string,
  content: string,
  voice?: Omit<FavoriteContent, 'type' | 'content'>,
): () => void {
  const { message, contact } = useMessageContext();
  const toggle = useRef<ReturnType<typeof throttle<Parameters<typeof toggleFavorite>>>>(undefined);
  useEffect(() => () => toggle.current?.cancel(), []);
  return () => {
    toggle.current ??= throttle((...args) => void toggleFavorite(...args), PAUSE_MS);
    const favorite = toFavorite(message, contact, { type, content, ...voice });
    toggle.current.call(favorite, message, contact?.id);
  };
}
