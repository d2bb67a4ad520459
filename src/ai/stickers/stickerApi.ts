import { apiClient } from '@/core/api';
import { shouldSkipAudit } from '@/core/uploads';
import type { StickerItem, StickerStats } from './types';

/** A picture of the user's that is already in object storage. */
interface NewSticker {
  name: string;
  description: string;
  key: string;
  hash: string;
  /** The picture's file extension. */
  type: string;
}

/** The user's own stickers, with a mark for each store category that was added. */
export const getStickerList = () => apiClient.get<StickerItem[]>('/v1/emoji/list');

/** Gives the new sticker; an empty answer is a failure. */
export const uploadSticker = ({ description, hash, key, name, type }: NewSticker) =>
  apiClient.post<StickerItem | undefined>('/v1/emoji/upload', {
    description,
    hash,
    key,
    name,
    type,
  });

/** Removes a sticker of the user's own, or a store category from the user's list. */
export async function deleteSticker(id: string): Promise<void> {
  await apiClient.post('/v1/emoji/delete', { id }, { isRepeatable: true });
}

/** Whether an uploaded picture may become a sticker. */
export const checkStickerImage = async (key: string): Promise<{ success: boolean }> =>
  shouldSkipAudit() ? { success: true } : apiClient.post('/v1/emoji/check/image', { key });

export const checkStickerDescription = async (text: string): Promise<{ isApproved: boolean }> =>
  shouldSkipAudit()
    ? { isApproved: true }
    : apiClient.post('/v1/emoji/check/text', { text, groupId: 'CHAT_INPUT' });

export const getStickerStats = () => apiClient.get<StickerStats>('/v1/emoji/entitlement');

/** Adds a category of the store to the user's list. */
export async function uploadOfficialStickerCategory({
  id,
  name,
}: {
  id: string;
  name: string;
}): Promise<void> {
  await apiClient.post('/v1/emoji/upload_official_emoji', { id, name }, { isRepeatable: true });
}
