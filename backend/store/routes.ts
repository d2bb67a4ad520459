import { z } from 'zod';
import { userRoute } from '../http/route';
import type { Route } from '../http/route';
import { storeItems, toStoreItem } from './items';

const storeQuerySchema = z.object({ category: z.string(), type: z.string().optional() });

export const createStoreRoutes = (): Route[] => [
  userRoute('GET', '/v1/store/items', (request) => {
    const { category, type } = request.fields(storeQuerySchema);
    const isWanted = (item: { type: string }) =>
      category === 'PERSONALIZATION' && (!type || item.type === type);
    return { items: storeItems.filter(isWanted).map(toStoreItem) };
  }),
];
