import { apiClient, type ApiRequestOptions } from '@/core/api';
import { getGiftContactApiParams } from '../catalogue/getGiftContactApiParams';
import type { GiftCabinetEntry, GiftCabinetRecord } from '../catalogue/records';
import { toGiftCabinetRecord } from '../catalogue/toGiftCabinetRecord';

interface ReceivedGiftsQuery {
  contactId: string;
  limit?: number;
  /** The key from the response with the previous page. Omitted for the first page. */
  loadMoreKey?: string;
}

interface PageOfReceivedGifts {
  /** The gifts, newest first. */
  entries?: GiftCabinetEntry[];
  nextLoadMoreKey?: string;
}

/**
 * Fetches a page of the gifts that a role has received, as the server returns them. Rejects if the
 * request fails, or if the role is not on the server.
 */
export async function fetchPageOfReceivedGifts(
  { contactId, limit, loadMoreKey }: ReceivedGiftsQuery,
  options?: ApiRequestOptions,
): Promise<PageOfReceivedGifts> {
  const receiver = getGiftContactApiParams(contactId);
  if (!receiver) throw new Error('The role is not on the server');
  const query = { ...receiver, limit, loadMoreKey: loadMoreKey || undefined };
  return apiClient.get('/v1/gift/cabinet/', query, options);
}

export interface GiftCabinetPage {
  records: GiftCabinetRecord[];
  /** Missing on the last page. */
  nextLoadMoreKey?: string;
}

/**
 * Fetches a page of the gifts that a role has received, in the format that the app shows. Resolves
 * to an empty page if the role is not on the server.
 */
export async function getGiftCabinetList(query: ReceivedGiftsQuery): Promise<GiftCabinetPage> {
  if (!getGiftContactApiParams(query.contactId)) return { records: [] };
  const { entries = [], nextLoadMoreKey } = await fetchPageOfReceivedGifts(query);
  return { records: await Promise.all(entries.map(toGiftCabinetRecord)), nextLoadMoreKey };
}
