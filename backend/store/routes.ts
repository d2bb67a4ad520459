/*
 * Answers the app's store query with catalogue items, filtered before `toStoreItem` drops their
 * type.
 */
import { z } from 'zod';
import { createAuthenticatedRoute } from '../http/route';
import type { Route } from '../http/route';
import { storeItems, toStoreItem } from './items';

const shopQuerySchema = z.object({ category: z.string(), type: z.string().optional() });

export const createShopRoutes = (): Route[] => [
  createAuthenticatedRoute('GET', '/v1/store/items', (request) => {
    const { category, type } = request.fields(shopQuerySchema);
    // Another category gives an empty list, not an error. Without a type, both kinds are returned.
    const isWanted = (item: { type: string }) =>
      category === 'PERSONALIZATION' && (!type || item.type === type);
    return { items: storeItems.filter(isWanted).map(toStoreItem) };
  }),
];
