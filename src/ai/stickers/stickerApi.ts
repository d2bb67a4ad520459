import { apiClient } from '@/core/api';
import { shouldSkipAudit } from '@/core/uploads';
import type { StickerItem, StickerStats } from './types';

/**
 * The data of a new sticker. Upload the image first, because `key` and `hash` come from that
 * upload.
 */
interface NewSticker {
  name: string;
  description: string;
  key: string;
  hash: string;
  /** The image's file extension. */
  type: string;
}

/**
 * Fetches the user's own stickers. The list also has an entry for each sticker pack that the user
 * has added from the store.
 */
export const getStickerList = () => apiClient.get<StickerItem[]>('/v1/emoji/list');

/**
 * Creates a sticker. Resolves to undefined if the server has not created it. The request is not
 * repeated after a network error, because a second request could create a second sticker.
 */
export const uploadSticker = ({ description, hash, key, name, type }: NewSticker) =>
  apiClient.post<StickerItem | undefined>('/v1/emoji/upload', {
    description,
    hash,
    key,
    name,
    type,
  });

/** Deletes one of the user's own stickers, or removes a sticker pack from the user's list. */
export async function deleteSticker(id: string): Promise<void> {
  await apiClient.post('/v1/emoji/delete', { id }, { isRepeatable: true });
}

/**
 * Asks moderation whether an uploaded image may become a sticker. `success` is the answer, not the
 * state of the request. Rejects if the request fails.
 */
export const checkStickerImage = async (key: string): Promise<{ success: boolean }> =>
  shouldSkipAudit() ? { success: true } : apiClient.post('/v1/emoji/check/image', { key });

/** Asks moderation whether a text may become the description of a sticker. */
export const checkStickerDescription = async (text: string): Promise<{ isApproved: boolean }> =>
  shouldSkipAudit()
    ? { isApproved: true }
    : apiClient.post('/v1/emoji/check/text', { text, groupId: 'CHAT_INPUT' });

export const getStickerStats = () => apiClient.get<StickerStats>('/v1/emoji/entitlement');

/**
 * Adds a sticker pack from the store to the user's stickers. Uploads only the pack's id and name,
 * because the server already has the images.
 */
export async function uploadOfficialStickerCategory({
  id,
  name,
}: {
  id: string;
  name: string;
}): Promise<void> {
  await apiClient.post('/v1/emoji/upload_official_emoji', { id, name }, { isRepeatable: true });
}
