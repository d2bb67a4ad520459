import type { Context } from '../context';
import { userRoute } from '../http/route';
import type { Route } from '../http/route';
import { createSpeaker } from '../speech/speechServer';
import { readCabinet } from './cabinet';
import { readCatalogue } from './catalogue';
import { checkOut } from './checkout';
import { receiverShape, requireReceiver } from './receiver';

export const giftRoutes = (context: Context, speak = createSpeaker(process.env)): Route[] => [
  userRoute('GET', '/v1/gift/products/', (request) => {
    requireReceiver(context, request.userId, request.fields(receiverShape));
    return { products: readCatalogue(context, request.userId, request.locale) };
  }),
  userRoute('POST', '/v1/gift/checkout/', (request) => checkOut(context, request)),
  userRoute('GET', '/v1/gift/cabinet/', (request) => readCabinet(context, speak, request)),
];
