import { tryParse } from '@/core/app';
import { i18n } from '@/core/i18n';
import type { Contact, FavoriteItem, UserProfile } from '@/model';
import { getStoredFileUrl } from '../quotes/getStoredFileUrl';

/* Helpers for screens that show favourite messages. */

export type FavoriteContentKind = 'transfer' | 'image' | 'voice' | 'text';

const CONTENT_KIND_BY_TYPE: Record<string, FavoriteContentKind> = {
  transfer: 'transfer',
  user_image: 'image',
  ai_image: 'image',
  voice_message: 'voice',
  user_voice: 'voice',
};

export const getContentKind = ({ type }: FavoriteItem): FavoriteContentKind =>
  CONTENT_KIND_BY_TYPE[type] ?? 'text';

export function getContentPreview(item: FavoriteItem): string {
  const kind = getContentKind(item);
  if (kind === 'image') return i18n.t('[图片]');
  return kind === 'voice' ? i18n.t('[语音]') : item.content || '';
}

export const getSenderName = ({ role, contactName }: FavoriteItem): string =>
  role === 'user' ? i18n.t('我') : contactName || i18n.t('对方');

export function getImageUri(item: FavoriteItem): string | null {
  if (getContentKind(item) !== 'image') return null;
  const content = tryParse(item.content);
  if (typeof content === 'string') return content.startsWith('http') ? content : null;
  const { qiniuUrl, imageUri, url } = (content ?? {}) as Record<string, string | undefined>;
  return (qiniuUrl && getStoredFileUrl(qiniuUrl)) || imageUri || url || null;
}

/**
 * Finds the role that wrote the favourite message. For a message of the user, finds the role to
 * which the user wrote.
 */
export const resolveFavoriteContact = (
  { senderId, cid }: FavoriteItem,
  contacts: Contact[],
): Contact | undefined =>
  contacts.find(
    (contact) =>
      (senderId && [contact.serverId, contact.id].includes(senderId)) ||
      (cid && [contact.cid, contact.id].includes(cid)),
  );

/**
 * Returns the avatar if it is a URL, otherwise the fallback. A favourite cannot store a built-in
 * image, which is a number that changes with each build.
 */
const getAvatarUrl = (
  avatar: string | number | undefined,
  fallback?: string,
): string | undefined => (typeof avatar === 'string' ? avatar : fallback);

/** Adds the sender's current name and avatar, and the voice for reading the message aloud. */
export function withSenderInfo(
  item: FavoriteItem,
  contacts: Contact[],
  profile: UserProfile | null | undefined,
): FavoriteItem {
  const contact = resolveFavoriteContact(item, contacts);
  const voiceId = item.voiceId || contact?.voice?.voiceId;
  if (item.role === 'user') {
    return {
      ...item,
      contactName: profile?.name || item.contactName,
      contactAvatar: getAvatarUrl(profile?.avatar, item.contactAvatar),
      voiceId,
    };
  }
  const isDeleted = contact ? contact.deleted : Boolean(item.senderId || item.cid);
  if (isDeleted) return { ...item, contactName: i18n.t('角色不存在'), contactAvatar: undefined };
  return {
    ...item,
    contactName: contact?.name || item.contactName,
    contactAvatar: getAvatarUrl(contact?.avatar, item.contactAvatar),
    voiceId,
  };
}
