import type { Context } from '../context';
import { userRoute } from '../http/route';
import type { Route } from '../http/route';
import { createSpeechSynthesizer } from '../speech/speechSynthesis';
import { readGiftCabinetPage } from './cabinet';
import { readCatalogue } from './catalogue';
import { checkOutGifts } from './checkout';
import { recipientSchema, requireRecipient } from './recipient';

export const createGiftRoutes = (
  context: Context,
  speak = createSpeechSynthesizer(process.env),
): Route[] => [
  userRoute('GET', '/v1/gift/products/', (request) => {
    requireRecipient(context, request.userId, request.fields(recipientSchema));
    return { products: readCatalogue(context, request.userId, request.locale) };
  }),
  userRoute('POST', '/v1/gift/checkout/', (request) => checkOutGifts(context, request)),
  userRoute('GET', '/v1/gift/cabinet/', (request) => readGiftCabinetPage(context, speak, request)),
];
