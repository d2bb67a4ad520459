import { apiClient } from '@/core/api';
import { queryKeys } from '@/core/query';

/**
 * A package of minutes for voice calls. "Trtc" in the name comes from the server, where "TRTC"
 * means voice calls.
 */
export interface TrtcStoreProduct {
  id: string;
  callMinutes: number;
  /** In Pirra, the in-app currency. */
  price: number;
}

/** Fetches the packages of call minutes that the user can buy. */
export const getTrtcStoreProducts = async (): Promise<TrtcStoreProduct[]> =>
  (await apiClient.get<{ products?: TrtcStoreProduct[] }>('/v1/store/products')).products ?? [];

/**
 * Buys a package of call minutes, and resolves to the bought package. Rejects if the order has
 * failed or its response was lost.
 */
export async function purchaseTrtcStoreProduct(productId: string): Promise<TrtcStoreProduct> {
  const { product } = await apiClient.post<{ product: TrtcStoreProduct }>(
    '/v1/store/purchase',
    { productId },
    { needs: 'product' },
  );
  return product;
}

export const callMinutesPackagesQuery = {
  queryKey: [queryKeys.storeProducts],
  queryFn: getTrtcStoreProducts,
};
