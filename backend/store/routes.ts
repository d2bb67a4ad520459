import { z } from 'zod';
import { userRoute } from '../http/route';
import type { Route } from '../http/route';
import { catalogue, toStoreItem } from './items';

const queryShape = z.object({ category: z.string(), type: z.string().optional() });

export const storeRoutes = (): Route[] => [
  userRoute('GET', '/v1/store/items', (request) => {
    const { category, type } = request.fields(queryShape);
    const isWanted = (item: { type: string }) =>
      category === 'PERSONALIZATION' && (!type || item.type === type);
    return { items: catalogue.filter(isWanted).map(toStoreItem) };
  }),
];
